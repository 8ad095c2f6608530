import $ from 'jquery'
import { beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { registerBlur, registerFocus, watchPress } from './index.ts'
import { finger, mouse } from './test-support.ts'

let heard: string[]
const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
/** A callback that records which element was tapped. */
const note = function (this: HTMLElement) {
  heard.push(this.id)
}

beforeEach(() => {
  heard = []
})

test('touch, mouse, keyboard and assistive technology each tap once', async () => {
  document.body.innerHTML = '<div id="save" role="button" tabindex="0">Save</div><a id="link" href="#">Go</a>'
  $('#save, #link').tap(note)
  await finger.tap(find('#save'))
  await mouse.click(find('#link'))
  find('#save').focus()
  await userEvent.keyboard('{Enter} ')
  find('#link').focus()
  await userEvent.keyboard('{Enter}')
  find('#save').click()
  // Gives the browser time to send the mouse events and the click that follow a touch.
  await mouse.click(find('#link'))
  expect(heard).toEqual(['save', 'link', 'save', 'save', 'link', 'save', 'link'])
})

test('a press that scrolls is not a tap, even when there is nothing left to scroll', async () => {
  document.body.innerHTML =
    '<div id="list" style="height: 400px; overflow: auto"><div id="row" style="height: 900px">Row</div></div>'
  $('#row').tap(note)
  watchPress(find('#row'), isPressed => find('#row').classList.toggle('pressed', isPressed))
  const slide = async (from: number, to: number) => {
    await finger.press({ x: 100, y: from })
    for (let step = 1; step <= 10; step++) await finger.move({ x: 100, y: from + ((to - from) * step) / 10 })
    await finger.lift()
  }
  await slide(50, 350)
  await slide(350, 50)
  await expect.poll(() => find('#list').scrollTop).toBeGreaterThan(200)
  expect(heard).toEqual([])
  await finger.tap({ x: 100, y: 100 })
  expect(heard).toEqual(['row'])
})

test('the inner element is tapped first, and can keep the tap from its ancestors', async () => {
  document.body.innerHTML = '<div id="row"><b id="more">More</b> <i id="less">Less</i></div>'
  const released = vi.fn()
  $('#row').tap(note).on('touchend', released)
  $('#more').tap(note)
  $('#less').tap(function (event) {
    note.call(this)
    event.stopPropagation()
  })
  await finger.tap(find('#more'))
  await finger.tap(find('#less'))
  expect(heard).toEqual(['more', 'row', 'less'])
  expect(released).toHaveBeenCalledTimes(2)
})

test('one listener serves the matching descendants, or receives data', async () => {
  document.body.innerHTML = '<ul><li id="a">A</li><li id="b">B</li></ul><p id="next">Next</p>'
  $('ul').tap('li', note)
  $('#next').tap({ step: 1 }, event => heard.push(event.data.step))
  await finger.tap(find('#b'))
  await finger.tap(find('#next'))
  await mouse.press(find('#a'))
  await mouse.lift(find('#b'))
  await mouse.press(find('#a'))
  await mouse.lift(find('#next'))
  expect(heard).toEqual(['b', 1, 'b'])
})

test('an edited field reports its value before the tapped control acts, even if that covers or replaces the control', async () => {
  document.body.innerHTML =
    '<input id="name"><div id="save" style="height: 40px">Save</div><div id="cover" hidden style="position: fixed; inset: 0"></div>'
  const input = find('#name')
  registerFocus(input)
  registerBlur(input, () => {
    heard.push('blur')
    find('#cover').hidden = false
    // The model's response re-renders the control while it is pressed.
    const saved = $('<div id="save" style="height: 40px">Saved</div>').tap(note)
    $('#save').replaceWith(saved)
  })
  for (const device of [finger, mouse]) {
    find('#cover').hidden = true
    $('#save')
      .off()
      .tap(function () {
        heard.push(`${this.id} ${this.textContent}`)
      })
    await mouse.click(input)
    await mouse.click(input)
    expect(document.activeElement).toBe(input)
    const { x, y } = find('#save').getBoundingClientRect()
    const place = { x: x + 20, y: y + 20 }
    await device.press(place)
    await device.lift(place)
  }
  expect(heard).toEqual(['blur', 'save Saved', 'blur', 'save Saved'])
})

test('a callback that fails does not leave the page blocked', async () => {
  document.body.innerHTML = '<div id="zov-loading"></div><p id="broken">Broken</p>'
  const failed = vi.fn((event: ErrorEvent) => event.preventDefault())
  window.addEventListener('error', failed, { once: true })
  $('#broken').tap(() => {
    throw new Error('broken')
  })
  await finger.tap(find('#broken'))
  expect(failed).toHaveBeenCalled()
  expect(find('#zov-loading').className).toBe('hidden')
})
