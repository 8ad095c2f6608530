import { beforeEach, expect, test, vi } from 'vitest'
import { ZovNylDomUtils } from './dom-utils.ts'
import { ZovNylFocusUtils } from './focus-utils.ts'

const { FILTER_ACCEPT, FILTER_REJECT, FILTER_SKIP } = ZovNylDomUtils
const find = (id: string) => document.getElementById(id)!

beforeEach(() => {
  document.body.innerHTML = `
    <style>.popup { display: none }</style>
    <div id="list" tabindex="0">
      text <button id="first">A</button>
      <div id="row"><a id="link" href="#x">B</a> text <input id="last"></div>
    </div>
    <div class="popup"><select id="inPopup"></select></div>`
})

test.each([
  ['<div>', FILTER_SKIP, false],
  ['<div tabindex="0">', FILTER_ACCEPT, true],
  ['<div tabindex="-1">', FILTER_ACCEPT, false],
  ['<button tabindex="-2">', FILTER_REJECT, false],
  ['<button disabled>', FILTER_REJECT, false],
  ['<input type="hidden">', FILTER_SKIP, false],
  ['<a>', FILTER_SKIP, false],
  ['<a tabindex="0">', FILTER_ACCEPT, true],
  ['<button style="visibility: hidden">', FILTER_REJECT, false],
])('%s', (markup, answer, isStop) => {
  document.body.innerHTML = markup
  const element = document.body.firstElementChild as HTMLElement
  expect(ZovNylFocusUtils.acceptFocusableNode(element)).toBe(answer)
  expect(ZovNylFocusUtils.isTabStop(element)).toBe(isStop)
  element.remove()
  expect(ZovNylFocusUtils.isFocusable(element)).toBe(false)
})

test('finds tab stops at, inside and after an element', () => {
  const { getFirstTabStop, getLastTabStop, getNextTabStop } = ZovNylFocusUtils
  expect(getFirstTabStop(find('list'), false)).toBe(find('list'))
  expect(getFirstTabStop(find('list'), true)).toBe(find('first'))
  expect(getLastTabStop(find('list'), false)).toBe(find('last'))
  expect(getNextTabStop(find('first'), null, true)).toBe(find('link'))
  expect(getNextTabStop(find('row'), null, false)).toBe(find('link'))
  // So far, only a style sheet hides the popup.
  expect(getNextTabStop(find('row'), null, true)).toBe(find('inPopup'))
  expect(getNextTabStop(find('row'), find('list'), true)).toBe(null)
  find('inPopup').parentElement!.style.display = 'none'
  expect(getNextTabStop(find('row'), null, true)).toBe(null)
})

test('checks each common ancestor only once in a series', () => {
  const styles = vi.spyOn(window, 'getComputedStyle')
  const series = {}
  expect(ZovNylFocusUtils.isFocusable(find('link'), series)).toBe(true)
  styles.mockClear()
  expect(ZovNylFocusUtils.isFocusable(find('last'), series)).toBe(true)
  expect(styles).toHaveBeenCalledOnce()
})
