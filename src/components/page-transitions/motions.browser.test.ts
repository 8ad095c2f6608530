import $ from 'jquery'
import { afterEach, expect, test, vi } from 'vitest'
import { slide } from '#page-transitions'
import '../../styles/zov.css'

afterEach(() => vi.useRealTimers())

test('ends a motion after a while if it never reports its end', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  document.body.innerHTML = `
    <div class="zov-view-container current"></div>
    <div class="zov-view-container new"></div>`
  const [current, next] = [$('.current'), $('.new')]
  const done = vi.fn()
  slide(current, next, 'left').then(done)
  const motions = document.getAnimations()
  expect(motions).toHaveLength(2)
  for (const motion of motions) motion.pause()

  await vi.advanceTimersByTimeAsync(1000)
  expect(done).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(4000)
  expect(done).toHaveBeenCalled()
  expect(Array.from(document.body.children)).toEqual(next.get())
  expect(next.attr('class')).toBe('zov-view-container current')
})
