import { afterEach, expect, test, vi } from 'vitest'
import { KroSvgContext } from '../back-end/svg-context.ts'
import { KroAgent } from '../browser/agent.ts'
import { KroGlow } from '../draw/effects.ts'
import type { KroSolidStroke } from '../draw/strokes.ts'
import { KroSelectionEffectUtils as effects } from './selection.ts'
import { KroRect } from './shapes.ts'
import { testContext } from './test-back-end.ts'

const { context } = testContext()

afterEach(() => {
  vi.restoreAllMocks()
})

test.each([
  ['#000000', 'rgb(0,0,0)'],
  ['#ffffff', 'rgb(0,0,0)'],
  ['#FF0000', 'rgb(191,0,0)'],
  ['rgba(0,51,102,0.5)', 'rgb(0,127,255)'],
  ['none', 'rgb(0,0,0)'],
])('the border of %s is %s while it is hovered', (color, border) => {
  expect(effects.getSelectingBorderColor(color)).toBe(border)
  const stroke = effects.createSelectingStroke(color)
  expect([stroke.getColor(), stroke.getAlpha(), stroke.getWidth(), stroke.getMiterLimit()]).toEqual([
    border,
    1,
    1.5,
    1,
  ])
})

test('the glows of a marker are in the order that the back end needs', () => {
  const looks = (of: object) =>
    (effects.createMarkerSelectionEffects(of as typeof context, '#102030') as KroGlow[]).map(
      ({ _rgba, _blurX, _strength }) => [_rgba, _blurX, _strength],
    )
  expect(looks(context)).toEqual([
    ['rgba(255,255,255,0.8)', 2, 10],
    ['rgba(12,25,38,0.8)', 2, 12],
    ['rgba(32,64,96,0.5)', 7, 3],
  ])
  expect(looks(Object.create(KroSvgContext.prototype))).toEqual([
    ['rgba(32,64,96,0.5)', 16, 6],
    ['rgba(12,25,38,0.8)', 6, 12],
    ['rgba(255,255,255,0.8)', 3, 10],
  ])
})

test('an effect that is applied again keeps its position', () => {
  const shape = new KroRect(context)
  const [a, b, c] = [new KroGlow(), new KroGlow(), new KroGlow()]
  for (const effect of [a, b, c, b]) effects.applyDrawEffect(shape, effect)
  expect(shape._drawEffects).toEqual([a, b, c])
})

test('touch devices get a stroke instead of an effect', () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const shape = new KroRect(context)
  effects.applyDrawEffect(shape, new KroGlow())
  const stroke = shape.getStroke() as KroSolidStroke
  expect([stroke.getColor(), stroke.getWidth(), shape.getNumDrawEffects()]).toEqual(['black', 2, 0])
})

test('the colours of the fill distinguish hover and selection', () => {
  const colors = (isHovered: boolean, isSelected: boolean) =>
    effects.createSelectionFill('#FF0000', isHovered, isSelected).getColors()
  expect(colors(true, true)).toEqual(['#ffff00', '#FF0000', 'rgb(191,0,0)'])
  expect(colors(true, false)).toEqual(['#FF0000', 'rgb(191,0,0)'])
  expect(colors(false, true)).toEqual(['#ffff00', '#FF0000'])
  expect(colors(false, false)).toBeUndefined()
})
