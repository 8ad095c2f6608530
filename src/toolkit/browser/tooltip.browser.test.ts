import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KroAgent, KroSafariAgent, KroSafariMobileAgent } from './agent.ts'
import { KroHtmlTooltipManager, linkTooltip } from './tooltip.ts'

/** The position of a tip. The style sheet below gives tips a size of 50 by 20. */
const place = ({ offsetLeft, offsetTop }: HTMLElement) => [offsetLeft, offsetTop]
const isShown = (tip: HTMLElement) => tip.style.visibility === 'visible'
const styles = document.createElement('style')

let manager: KroHtmlTooltipManager
let tip: HTMLElement

beforeEach(() => {
  vi.useFakeTimers()
  KroAgent._agent = new KroSafariAgent()
  styles.textContent = `
    body { margin: 0; width: 300px; height: 800px }
    #tip { position: absolute; box-sizing: border-box; min-width: 50px; height: 20px !important; font-size: 1px }`
  document.head.append(styles)
  manager = new KroHtmlTooltipManager('tip')
  tip = document.getElementById('tip')!
})

afterEach(() => {
  vi.useRealTimers()
  styles.remove()
  document.documentElement.dir = ''
  document.body.replaceChildren()
  window.scrollTo(0, 0)
  KroAgent._agent = undefined
})

test('a tooltip appears after a delay with the latest text, and then follows the pointer', () => {
  manager.showTooltip(10, 10, 'first')
  vi.advanceTimersByTime(100)
  manager.showTooltip(100, 200, 'second')
  vi.advanceTimersByTime(399)
  expect(isShown(tip)).toBe(false)
  vi.advanceTimersByTime(1)
  expect([isShown(tip), tip.textContent, place(tip)]).toEqual([true, 'second', [100, 222]])
  manager.showTooltip(110, 200, 'third')
  expect([tip.textContent, place(tip)]).toEqual(['third', [110, 222]])
  vi.advanceTimersByTime(60_000)
  expect(isShown(tip)).toBe(true)

  manager.hideTooltip()
  manager.showTooltip(10, 10, 'again')
  manager.hideTooltip()
  vi.advanceTimersByTime(1000)
  expect(isShown(tip)).toBe(false)
})

test('markup is shown as text, except for line breaks', () => {
  manager.showDatatip(10, 10, 'a\n<b>&amp;<br>c')
  const lines = [...tip.firstElementChild!.childNodes].map(node => node.nodeName + (node.textContent ?? ''))
  expect(lines).toEqual(['#texta', 'BR', '#text<b>&amp;', 'BR', '#textc'])
})

test('without a colour, a tooltip gets the default border, and a data tip keeps the current one', () => {
  manager.showTooltip(10, 10, 'text', undefined, true, 'red')
  vi.advanceTimersByTime(500)
  expect(tip.style.borderColor).toBe('red')
  manager.showDatatip(10, 10, 'text')
  expect(tip.style.borderColor).toBe('red')
  manager.showTooltip(10, 10, 'text')
  expect(tip.style.borderColor).toBe('rgb(155, 162, 176)')
})

test('a data tip appears to the right of and above the pointer, or on its other side', () => {
  const showAt = (x: number, y: number) => {
    manager.showDatatip(x, y, 'x')
    return place(tip)
  }
  expect(showAt(100, 200)).toEqual([112, 168])
  expect(showAt(280, 200)).toEqual([218, 168])
  expect(showAt(100, 20)).toEqual([112, 32])
  document.documentElement.dir = 'rtl'
  expect(showAt(100, 200)).toEqual([38, 168])
})

test('a tip that fits on neither side of the pointer starts at the edge of the page', () => {
  tip.style.minWidth = '250px'
  manager.showDatatip(100, 20, 'x')
  expect(place(tip)).toEqual([0, 32])
})

test('a hidden tip does not make a right-to-left page scroll', () => {
  document.documentElement.dir = 'rtl'
  manager.showDatatip(100, 200, 'wide'.repeat(40))
  manager.hideTooltip()
  const { scrollWidth, clientWidth } = document.documentElement
  expect(scrollWidth).toBe(clientWidth)
})

test('on a touch device, a tip appears immediately above the finger, and is kept inside the window', () => {
  KroAgent._agent = new KroSafariMobileAgent()
  manager.showTooltip(100, 200, 'x')
  expect([isShown(tip), place(tip), manager._isRightAdjusted]).toEqual([true, [75, 150], false])
  manager.showTooltip(window.innerWidth, 10, 'x')
  expect([place(tip), manager._isRightAdjusted]).toEqual([[window.innerWidth - 52, 2], true])
  expect(manager.getTooltipBox()).toMatchObject({ x: window.innerWidth - 52, y: 2, w: 50, h: 20 })
})

test('the tooltip of a drawing that has left the page is removed', () => {
  const [old, fresh] = [document.createElement('div'), document.createElement('div')]
  document.body.append(old)
  linkTooltip('tip', old)
  linkTooltip('other', fresh)
  expect(tip.isConnected).toBe(true)
  old.replaceWith(fresh)
  linkTooltip('third', fresh)
  expect(tip.isConnected).toBe(false)
  manager.showDatatip(10, 10, 'back')
  expect(document.getElementById('tip')!.textContent).toBe('back')
})
