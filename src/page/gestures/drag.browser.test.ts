import $ from 'jquery'
import { beforeEach, expect, test } from 'vitest'
import type { DragExtra, DragOptions } from './drag.ts'
import { finger, mouse } from './test-support.ts'
import './index.ts'

let heard: string[]
const find = (selector: string) => document.querySelector<HTMLElement>(selector)!

/** Records each event with its position relative to the press, and the distance from the previous event. */
function noting(then?: (extra: DragExtra) => void): DragOptions {
  const note = function (this: HTMLElement, event: JQuery.TriggeredEvent, extra: DragExtra) {
    const [x, y] = [extra.pageX - extra.startPageX, extra.pageY - extra.startPageY].map(Math.round)
    heard.push(
      `${this.id} ${event.type} ${x},${y} by ${Math.round(extra.deltaPageX)},${Math.round(extra.deltaPageY)}`,
    )
    then?.(extra)
  }
  return { start: note, drag: note, end: note }
}

beforeEach(() => {
  heard = []
  document.body.innerHTML = `
    <div id="list" style="height: 300px; overflow: auto">
      <div id="row" style="height: 900px"><a id="handle" href="#" style="display: block; height: 100px">Handle</a></div>
    </div>`
})

for (const [name, device] of Object.entries({ finger, mouse })) {
  test(`a ${name} drags from where it went down to where it is lifted, and taps nothing`, async () => {
    $('#handle').drag(noting(extra => (extra.preventDefault = true)))
    $('#row').tap(() => heard.push('tap'))
    await device.press({ x: 50, y: 50 })
    await device.move({ x: 55, y: 50 })
    await device.move({ x: 70, y: 30 })
    await device.move({ x: 70, y: 400 })
    await device.lift({ x: 70, y: 400 })
    await device.press({ x: 50, y: 50 })
    await device.lift({ x: 50, y: 50 })
    expect(heard).toEqual([
      'handle dragstart 0,0 by 0,0',
      'handle drag 20,-20 by 20,-20',
      'handle drag 20,350 by 0,370',
      'handle dragend 20,350 by 0,0',
      'tap',
    ])
    expect(find('#list').scrollTop).toBe(0)
  })
}

test('a drag ends when its finger is lifted, even if its element has been removed', async () => {
  $('#handle').drag(noting(() => find('#row').replaceChildren()))
  await finger.press({ x: 50, y: 50 })
  await finger.move({ x: 80, y: 50 })
  await finger.lift()
  await expect.poll(() => heard.map(line => line.split(' ')[1])).toEqual(['dragstart', 'drag', 'dragend'])
})

test('a listener that moves something itself prevents other drags and swipes', async () => {
  let isTaking = false
  $('#handle').drag({ drag: (_event, extra) => (extra.preventDefault = isTaking) })
  $('#row').drag({ start: () => heard.push('dragged') })
  $('#list').swipe(() => heard.push('swiped'))
  const swipe = async () => {
    heard = []
    await finger.press({ x: 50, y: 50 })
    await finger.move({ x: 80, y: 50 })
    await finger.lift()
    return heard
  }
  expect(await swipe()).toEqual(['dragged', 'swiped'])
  isTaking = true
  expect(await swipe()).toEqual([])

  // The same applies when something other than these gestures moves it.
  isTaking = false
  find('#row').addEventListener('touchmove', event => event.preventDefault(), {
    capture: true,
    passive: false,
  })
  expect(await swipe()).toEqual([])
})

test('a drag reports the direction in which it began', async () => {
  const angles: number[] = []
  $('#row').drag({ start: (_event, { originalAngle }) => angles.push(Math.round(originalAngle)) })
  for (const [right, down] of [
    [30, -30],
    [0, 30],
    [-30, 0],
  ] as const) {
    await mouse.press({ x: 100, y: 100 })
    await mouse.move({ x: 100 + right, y: 100 + down })
    await mouse.lift({ x: 100 + right, y: 100 + down })
  }
  expect(angles).toEqual([45, -90, 180])
})

test('each press swipes once, in the direction in which it began', async () => {
  $('#row').swipe((_event, { swipeType }) => heard.push(swipeType))
  $('#handle').swipe((_event, { swipeType }) => heard.push(`handle ${swipeType}`))
  for (const [right, down] of [
    [30, 20],
    [15, 40],
    [-20, 3],
  ] as const) {
    await mouse.press({ x: 100, y: 50 })
    await mouse.move({ x: 100 + right, y: 50 + down })
    await mouse.move({ x: 100, y: 20 })
    await mouse.lift({ x: 100, y: 20 })
  }
  expect(heard.filter(line => line.startsWith('handle'))).toEqual([
    'handle swipeRight',
    'handle swipeDown',
    'handle swipeLeft',
  ])
  expect(heard).toHaveLength(6)
})

test('a held press does not tap when the hold is consumed', async () => {
  let answer: unknown = 'consumeTapHold'
  $('#handle').tap(() => heard.push('tap'))
  $('#row').tapHold(function () {
    heard.push(`held ${this.id}`)
    return answer
  })
  const hold = async () => {
    const held = heard.length + 1
    await mouse.press(find('#handle'))
    await expect.poll(() => heard.length, { timeout: 5000 }).toBe(held)
    await mouse.lift(find('#handle'))
  }
  await hold()
  answer = undefined
  await hold()
  await mouse.click(find('#handle'))
  expect(heard).toEqual(['held row', 'held row', 'tap', 'tap'])
})
