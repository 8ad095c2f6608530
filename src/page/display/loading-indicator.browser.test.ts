import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  hideLoadingIndicator,
  hideLoadingIndicatorOnlyIfFirstTime,
  showLoadingIndicator,
} from './loading-indicator.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the indicator covers the page while work is pending, but not forever', () => {
  document.body.innerHTML = '<div id="zov-loading" class="zov-loading showing"></div>'
  const state = () => document.getElementById('zov-loading')!.className.replace('zov-loading ', '')

  showLoadingIndicator()
  showLoadingIndicator()
  hideLoadingIndicator()
  expect(state()).toBe('showing')
  hideLoadingIndicatorOnlyIfFirstTime()
  expect(state()).toBe('hiding')
  vi.advanceTimersByTime(250)
  expect(state()).toBe('hidden')

  showLoadingIndicator()
  showLoadingIndicator()
  hideLoadingIndicatorOnlyIfFirstTime()
  expect(state()).toBe('showing')
  hideLoadingIndicator()
  hideLoadingIndicator()
  expect(state()).toBe('hidden')

  showLoadingIndicator()
  expect(document.body.getAttribute('aria-busy')).toBe('true')
  vi.advanceTimersByTime(10_250)
  expect(state()).toBe('hidden')
  expect(document.body.hasAttribute('aria-busy')).toBe(false)
})
