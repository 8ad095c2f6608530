import { expect, test } from 'vitest'
import { KroRectangle } from '../draw/values.ts'
import { KroKeyboardEvent } from '../events/input-events.ts'
import { KroKeyboardHandler } from './keyboard-handler.ts'
import type { KroKeyboardNavigable } from './logical-object.ts'

const { UP_ARROW, DOWN_ARROW, LEFT_ARROW, RIGHT_ARROW, OPEN_BRACKET } = KroKeyboardEvent

type Box = [x: number, y: number, w?: number, h?: number]

const at = ([x, y, w = 10, h = 10]: Box) =>
  ({ getKeyboardBoundingBox: () => new KroRectangle(x, y, w, h) }) as KroKeyboardNavigable

test.each<[string, number, Box, Box[], number]>([
  [
    'what lies ahead wins over what is near but aside',
    RIGHT_ARROW,
    [-5, -5],
    [
      [95, -5],
      [25, 25],
      [35, 15],
    ],
    2,
  ],
  [
    'what touches wins over what is nearer',
    UP_ARROW,
    [0, 100],
    [
      [3, 60],
      [0, 0, 10, 100],
    ],
    1,
  ],
  [
    'what touches wins in any order',
    UP_ARROW,
    [0, 100],
    [
      [0, 0, 10, 100],
      [3, 60],
    ],
    0,
  ],
  ['what starts at the same height is above and below', DOWN_ARROW, [0, 0], [[50, 0]], 0],
  ['nothing lies to the left', LEFT_ARROW, [0, 0], [[50, 0]], -1],
  [
    'other keys lead to the nearest',
    OPEN_BRACKET,
    [0, 0],
    [
      [-50, 0],
      [20, 30],
    ],
    1,
  ],
])('%s', (_name, keyCode, from, boxes, expected) => {
  const current = at(from)
  const others = boxes.map(at)
  const next = KroKeyboardHandler.getNextAdjacentNavigable(current, { keyCode }, [current, ...others])
  expect(next).toBe(others[expected] ?? current)
})

test('the simple search only finds objects straight ahead', () => {
  const [current, ahead, farther, touching] = [
    [0, 0],
    [5, 40],
    [0, 80],
    [10, 20],
  ].map(box => at(box as Box))
  const search = (keyCode: number) =>
    KroKeyboardHandler.getNextNavigable(current, { keyCode }, [farther!, touching!, current!, ahead!])
  expect(search(DOWN_ARROW)).toBe(ahead)
  expect(search(UP_ARROW)).toBe(current)
})

test('the focus starts at the leftmost object, and at the topmost of several', () => {
  const handler = new KroKeyboardHandler()
  const [low, high, left] = [
    [10, 50],
    [10, 20],
    [5, 80],
  ].map(box => at(box as Box))
  expect(handler.getDefaultNavigable([low!, high!, left!])).toBe(left)
  expect(handler.getDefaultNavigable([low!, high!])).toBe(high)
  expect(handler.getDefaultNavigable([])).toBeUndefined()
})
