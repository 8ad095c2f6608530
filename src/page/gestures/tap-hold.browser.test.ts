import $ from 'jquery'
import { expect, test } from 'vitest'
import { finger } from './test-support.ts'
import './index.ts'

test('holding or swiping an element counts even if it is rendered again during the press', async () => {
  const heard: string[] = []
  const note = (gesture: string) =>
    function (this: HTMLElement) {
      if (this.isConnected) heard.push(gesture)
      return 'consumeTapHold'
    }
  const render = () =>
    $('<p id="row">Tea</p>').tap(note('tap')).tapHold(note('hold')).swipe(note('swipe')).replaceAll('#row')
  document.body.innerHTML = '<p id="row"></p>'
  render()
  await finger.press({ x: 50, y: 25 })
  render()
  await expect.poll(() => heard).toEqual(['hold'])
  await finger.lift()
  await finger.press({ x: 50, y: 25 })
  render()
  await finger.move({ x: 90, y: 25 })
  await finger.lift()
  expect(heard).toEqual(['hold', 'swipe'])
})
