import { beforeEach, expect, test, vi } from 'vitest'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroRect } from '../../display/shapes.ts'
import { KroMatrix, KroPoint, KroRectangle } from '../../draw/values.ts'
import { KroBaseAnimation } from '../animation.ts'
import type { KroPlayable } from '../playable.ts'
import { timedContext } from '../test-time.ts'
import {
  KroCombinedAnimConveyor,
  KroCombinedAnimCube,
  KroCombinedAnimFade,
  KroCombinedAnimFlip,
  KroCombinedAnimMoveBy,
  KroCombinedAnimPopOut,
  KroCombinedAnimScaleFade,
} from './combined.ts'
import { KroAnimConveyorIn, KroAnimConveyorOut } from './conveyor.ts'
import { KroAnimFadeIn, KroAnimFadeOut, KroAnimScaleFadeIn, KroAnimScaleFadeOut } from './fade.ts'
import { KroAnimCubeIn, KroAnimCubeOut, KroAnimFlipIn, KroAnimFlipOut } from './flip.ts'
import * as transform from './transform.ts'

const { AXIS_X, AXIS_Y, DIR_C, DIR_E, DIR_N, DIR_NE, DIR_S, DIR_SE, DIR_W } = KroBaseAnimation
const { ROT_DIR_CLOCKWISE, ROT_DIR_COUNTERCLOCKWISE } = KroBaseAnimation

let context: KroContext

beforeEach(() => {
  context = timedContext()
})

/** A box of 100 by 40 on the stage. */
function box(x = 0, y = 0): KroRect {
  const rect = new KroRect(context, 0, 0, 100, 40)
  context.getStage().addChild(rect)
  if (x || y) rect.setMatrix(new KroMatrix(context, 1, 0, 0, 1, x, y))
  rect.setVisible(true)
  rect.setAlpha(1)
  return rect
}

/** Returns x and y of each corner of the box. */
function corners(obj: KroDisplayable): number[] {
  const points = [new KroPoint(0, 0), new KroPoint(100, 0), new KroPoint(0, 40), new KroPoint(100, 40)]
  return points.flatMap(point => {
    const { x, y } = obj.getMatrix().transformPoint(point)
    return [Math.round(x * 10) / 10 + 0, Math.round(y * 10) / 10 + 0]
  })
}

function endOf(playable: KroPlayable): () => number | undefined {
  const start = Date.now()
  let end: number | undefined
  playable.setOnEnd(() => {
    end = Date.now() - start
  })
  return () => end
}

test('compass points', () => {
  const bounds = new KroRectangle(10, 20, 100, 50)
  expect(KroBaseAnimation.GetCompassPoint(bounds, DIR_N)).toEqual(new KroPoint(60, 20))
  expect(KroBaseAnimation.GetCompassPoint(bounds, DIR_SE)).toEqual(new KroPoint(110, 70))
  expect(KroBaseAnimation.GetCompassPoint(bounds, 42)).toEqual(new KroPoint(60, 45))
  const obj = new KroRectangle(7, 7, 20, 10)
  const room = new KroRectangle(0, 0, 100, 50)
  expect(KroBaseAnimation.GetAlignCompassPoint(obj, room, DIR_NE)).toEqual(new KroPoint(80, 0))
  expect(KroBaseAnimation.GetAlignCompassPoint(obj, room, DIR_S)).toEqual(new KroPoint(40, 40))
  expect(KroBaseAnimation.GetAlignCompassPoint(obj, room, DIR_C)).toEqual(new KroPoint(40, 20))
})

test('each object has its own value, and the last value applies to all remaining objects', () => {
  const [a, b, c] = [box(), box(5, 5), box()]
  const move = new transform.KroAnimMoveBy(
    context,
    [a, null, b, c],
    [new KroPoint(10, 0), new KroPoint(20, 0)],
  )
  a.setTranslateY(3)
  move.play()
  move.stop(true)
  expect([a, b, c].map(obj => [obj.getTranslateX(), obj.getTranslateY()])).toEqual([
    [10, 3],
    [25, 5],
    [20, 0],
  ])
})

test('without values objects are reset or stay as they are', () => {
  const obj = box(7, 8)
  obj.setRotation(1)
  obj.setScaleX(2)
  for (const Effect of [transform.KroAnimScaleBy, transform.KroAnimRotateBy, transform.KroAnimMoveBy]) {
    const effect = new Effect(context, obj)
    effect.play()
    effect.stop(true)
  }
  expect([obj.getTranslateX(), obj.getRotation(), obj.getScaleX()]).toEqual([7, 1, 2])
  for (const Effect of [transform.KroAnimScaleTo, transform.KroAnimRotateTo, transform.KroAnimMoveTo]) {
    const effect = new Effect(context, obj, [])
    effect.play()
    effect.stop(true)
  }
  expect(obj.getMatrix().isIdentity()).toBe(true)
})

test('a transform is applied after that of the object', () => {
  const obj = box(10, 0)
  const effect = new transform.KroAnimMatrixTransformBy(
    context,
    obj,
    new KroMatrix(context, 2, 0, 0, 2, 1, 1),
  )
  effect.play()
  effect.stop(true)
  expect(corners(obj)).toEqual([21, 1, 221, 1, 21, 81, 221, 81])
})

test('pops exceed the full size', () => {
  const obj = box()
  obj.setScaleX(2)
  const popIn = new transform.KroAnimPopIn(context, obj, true, 1)
  popIn.play()
  expect(obj.getScaleX()).toBeCloseTo(0.01)
  vi.advanceTimersByTime(550)
  expect(obj.getScaleX()).toBeCloseTo(1.187, 2)
  vi.advanceTimersByTime(500)
  expect(obj.getScaleX()).toBeCloseTo(1, 12)

  const popOut = new transform.KroAnimPopOut(context, obj, true, 1)
  popOut.setOnEnd(() => expect([obj.getVisible(), obj.getScaleX()]).toEqual([false, expect.closeTo(1)]))
  popOut.play()
  vi.advanceTimersByTime(900)
  expect(obj.getScaleX()).toBeLessThan(0.8)
  vi.advanceTimersByTime(200)
  expect.assertions(5)
})

test('a scale-fade starts small within its bounds, and restores the matrix', () => {
  const obj = box(200, 100)
  const bounds = new KroRectangle(0, 0, 300, 200)
  const fadeIn = new KroAnimScaleFadeIn(context, obj, bounds, DIR_C, 0)
  fadeIn.play()
  expect([corners(obj).slice(0, 2), obj.getScaleX(), obj.getAlpha()]).toEqual([[125, 90], 0.5, 0])
  fadeIn.stop(true)
  expect([corners(obj).slice(0, 2), obj.getAlpha()]).toEqual([[200, 100], 1])

  const fadeOut = new KroAnimScaleFadeOut(context, obj, bounds)
  fadeOut.play()
  vi.advanceTimersByTime(480)
  expect(corners(obj)[0]).toBeGreaterThan(240)
  vi.advanceTimersByTime(100)
  expect([corners(obj).slice(0, 2), obj.getAlpha(), obj.getVisible()]).toEqual([[200, 100], 0, true])
})

test.each([
  [DIR_W, [20, -26.8, 40, -53.6, 20, 13.2, 40, -13.6]],
  [DIR_E, [60, -53.6, 80, -26.8, 60, -13.6, 80, 13.2]],
])('a conveyor in from %j starts on its side, slid back', (direction, expected) => {
  const obj = box()
  const conveyor = new KroAnimConveyorIn(context, obj, direction, 1, 0.2)
  const end = endOf(conveyor)
  conveyor.play()
  expect(corners(obj)).toEqual(expected)
  expect([obj.getVisible(), obj.getAlpha()]).toEqual([true, 0])
  vi.advanceTimersByTime(734)
  // The object is on its side at its final position, and unfolds from here on.
  expect(obj.getAlpha()).toBe(1)
  vi.advanceTimersByTime(800)
  expect(end()).toBeGreaterThanOrEqual(1200)
  expect(end()).toBeLessThan(1300)
  expect(corners(obj)).toEqual([0, 0, 100, 0, 0, 40, 100, 40])
})

test.each([
  ['in the first stage', 100],
  ['in the second stage', 700],
])('stopping a conveyor %s ends both', (_, time) => {
  const obj = box(5, 5)
  const conveyor = new KroAnimConveyorOut(context, obj, DIR_N, 1)
  const end = vi.fn()
  conveyor.setOnEnd(end)
  conveyor.play()
  vi.advanceTimersByTime(time)
  conveyor.stop(true)
  expect([end.mock.calls.length, obj.getVisible(), corners(obj)[0]]).toEqual([1, false, 5])
  vi.advanceTimersByTime(100)
  expect(vi.getTimerCount()).toBe(0)
})

test('a conveyor can be paused in its second stage', () => {
  const conveyor = new KroAnimConveyorOut(context, box(), DIR_S, 1)
  const end = vi.fn()
  conveyor.setOnEnd(end)
  conveyor.play()
  vi.advanceTimersByTime(700)
  conveyor.pause()
  vi.advanceTimersByTime(1000)
  expect(end).not.toHaveBeenCalled()
  conveyor.play()
  vi.advanceTimersByTime(400)
  expect(end).toHaveBeenCalledOnce()
})

test.each([
  [KroAnimFlipOut, KroAnimFlipIn, AXIS_Y, 50],
  [KroAnimCubeOut, KroAnimCubeIn, AXIS_Y, 100],
  [KroAnimFlipOut, KroAnimFlipIn, AXIS_X, undefined],
  [KroAnimCubeOut, KroAnimCubeIn, AXIS_X, undefined],
])('an out effect ends where the in effect of the other direction starts (%#)', (Out, In, axis, lineX) => {
  const [old, fresh] = [box(), box()]
  const out = new Out(context, old, axis, ROT_DIR_CLOCKWISE)
  out.play()
  let last: number[] = []
  out._animator.setOnStep(() => {
    last = corners(old)
  })
  vi.advanceTimersByTime(600)
  const into = new In(context, fresh, axis, ROT_DIR_COUNTERCLOCKWISE)
  into.play()
  expect(corners(fresh)).toEqual(last)
  if (lineX !== undefined) expect(last.filter((_, i) => i % 2 === 0)).toEqual([lineX, lineX, lineX, lineX])
  expect([old.getVisible(), fresh.getVisible()]).toEqual([false, true])
  into.stop()
  expect(corners(fresh)).toEqual([0, 0, 100, 0, 0, 40, 100, 40])
})

test('an effect without objects still ends', () => {
  for (const Effect of [KroAnimFadeIn, KroAnimFadeOut, KroAnimConveyorIn]) {
    const effect = new Effect(context, [])
    const end = vi.fn()
    effect.setOnEnd(end)
    effect.play()
    vi.advanceTimersByTime(700)
    expect(end).toHaveBeenCalledOnce()
  }
})

test.each([
  [KroCombinedAnimFade, [], 750],
  [KroCombinedAnimConveyor, [DIR_E, DIR_W], 667],
  [KroCombinedAnimCube, [AXIS_Y, ROT_DIR_CLOCKWISE], 500],
  [KroCombinedAnimFlip, [AXIS_Y, ROT_DIR_CLOCKWISE], 1000],
  [KroCombinedAnimMoveBy, [new KroPoint(1, 1), new KroPoint(1, 1)], 500],
  [KroCombinedAnimScaleFade, [new KroRectangle(0, 0, 9, 9), 0, 0, 0], 650],
])('a combined effect of half a second ends when its second part does (%#)', (Combined, args, expected) => {
  const [old, fresh] = [box(), box()]
  const both = new (Combined as new (...args: unknown[]) => KroPlayable)(context, old, fresh, ...args)
  const end = endOf(both)
  both.play()
  vi.advanceTimersByTime(1300)
  expect(end()).toBeGreaterThanOrEqual(expected - 1)
  // Each stage ends with the first tick after its time.
  expect(end()).toBeLessThan(expected + 80)
  expect(fresh.getVisible()).toBe(true)
})

test('a flip hides the new objects until their turn', () => {
  const [old, fresh] = [box(), box()]
  const flip = new KroCombinedAnimFlip(context, old, fresh, AXIS_Y, ROT_DIR_CLOCKWISE, 0.5, 0.1)
  flip.play()
  vi.advanceTimersByTime(500)
  expect([old.getVisible(), fresh.getVisible()]).toEqual([true, false])
  vi.advanceTimersByTime(200)
  expect([old.getVisible(), fresh.getVisible()]).toEqual([false, true])
})

test('pops are spread over the total time', () => {
  const boxes = Array.from({ length: 20 }, () => box())
  const pops = new KroCombinedAnimPopOut(context, boxes, true, 0.2, 1, 0.3)
  const end = endOf(pops)
  const delays = pops.getPlayables().map(pop => (pop as KroBaseAnimation).getDelay())
  expect(Math.min(...delays)).toBeGreaterThanOrEqual(0.3)
  expect(Math.max(...delays)).toBeLessThanOrEqual(1.1)
  expect(new Set(delays).size).toBeGreaterThan(1)
  pops.play()
  vi.advanceTimersByTime(1400)
  expect(end()).toBeLessThan(1340)
  expect(boxes.some(obj => obj.getVisible())).toBe(false)
})
