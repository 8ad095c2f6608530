import { afterEach, expect, test, vi } from 'vitest'
import { KroMath, KroRectangle, KroStyleUtils } from '#toolkit'
import { testContext } from '../display/test-back-end.ts'
import { layOutDial } from './dial-layout.ts'
import { type DialBackground, KroDialGauge } from './index.ts'

afterEach(() => vi.restoreAllMocks())

const needle = { images: [{ source: 'needle.png', width: 20, height: 100 }] }
const wide = { startAngle: 225, angleExtent: 270 }

/** Renders a dial of 100 by 100 whose needle turns around its middle. */
function dialGauge(background: Partial<DialBackground>, value: number, maxValue = 100): KroDialGauge {
  const { context } = testContext()
  const gauge = KroDialGauge.newInstance(context, null, null, { background, indicator: needle })
  context.getStage().addChild(gauge)
  gauge.render({ value, minValue: 0, maxValue }, 100, 100)
  return gauge
}

/** In degrees, clockwise from the top. */
const needleAngle = (gauge: KroDialGauge) =>
  Math.round(KroMath.radsToDegrees(gauge.__shapes[0]!.getAnimationParams()[0]!))

test.each([
  [{}, 0, -90],
  [{}, 50, 0],
  [{}, 100, 90],
  [{}, 130, 90],
  [{}, -5, -90],
  [wide, 0, -135],
  [wide, 50, 0],
  [wide, 75, 67.5],
] as const)('with %j the value %d points to %d degrees', (background, value, angle) => {
  expect(needleAngle(dialGauge(background, value))).toBe(Math.round(angle))
  vi.spyOn(KroStyleUtils, 'isLocaleR2L').mockReturnValue(true)
  expect(needleAngle(dialGauge(background, value))).toBe(Math.round(-angle))
})

test('without a range the needle is at its start, and no value can be chosen', () => {
  const gauge = dialGauge({}, 5, 0)
  expect([needleAngle(gauge), gauge.GetValueAt(50, 0)]).toEqual([-90, null])
})

test('if the needle cannot turn, a press selects an end of the range', () => {
  expect(dialGauge({ angleExtent: 0 }, 0).GetValueAt(0, 50)).toBe(100)
})

test.each([
  [{}, 50, 0, 50],
  [{}, 0, 0, 25],
  [{}, 50, 100, 100],
  [{}, 49, 100, 0],
  [{}, 90, 60, 100],
  [wide, 100, 50, 83],
  [wide, 51, 100, 100],
  [wide, 49, 100, 0],
] as const)('with %j a press at %d, %d selects %d', (background, x, y, value) => {
  expect(Math.round(dialGauge(background, 0).GetValueAt(x, y)!)).toBe(value)
  if (x === 50) return
  vi.spyOn(KroStyleUtils, 'isLocaleR2L').mockReturnValue(true)
  expect(Math.round(dialGauge(background, 0).GetValueAt(100 - x, y)!)).toBe(value)
})

const face = (size: number, bidi?: true) => ({
  source: `${size}${bidi ?? ''}`,
  width: size,
  height: size / 2,
  bidi,
})
const background = {
  ...wide,
  indicatorLength: 1,
  images: [face(200, true), face(200), face(400, true), face(400)],
  anchorX: 90,
  anchorY: 80,
  metricLabelBounds: { x: 60, y: 60, width: 40, height: 20 },
}

test.each([
  [100, false, false, '200', 45, [30, 50]],
  [100, false, true, '400', 45, [30, 50]],
  [100, true, false, '200true', 55, [50, 70]],
  [900, false, false, '400', 405, [270, 450]],
] as const)(
  'a dial of %d pixels (rtl %s, touch %s) has the face %s',
  (size, isR2L, isTouch, source, x, ends) => {
    const layout = layOutDial(background, needle, new KroRectangle(0, 0, size, size), isR2L, isTouch)
    expect(layout.face).toEqual({ source, box: new KroRectangle(0, size / 4, size, size / 2) })
    expect(layout.pivot).toMatchObject({ x, y: size / 4 + 0.4 * size })
    expect([layout.labelSpace.x, layout.labelSpace.x + layout.labelSpace.w]).toEqual(ends)
    expect(layout.needle!.box).toMatchObject({ x: -size / 40, y: -size / 4, h: size / 4 })
  },
)

test('pictures without a valid size are ignored', () => {
  const images = [{ source: 'face.png', width: Number.NaN, height: 100 }]
  const space = new KroRectangle(0, 0, 60, 100)
  const layout = layOutDial({ ...background, images }, { images }, space, false, false)
  expect(layout).toMatchObject({
    face: undefined,
    needle: undefined,
    pivot: { x: 30, y: 50 },
    labelSpace: space,
  })
})
