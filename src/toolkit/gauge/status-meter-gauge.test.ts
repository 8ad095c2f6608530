import { afterEach, expect, test, vi } from 'vitest'
import { type KroRect, KroStyleUtils, type KroText } from '#toolkit'
import { testContext } from '../display/test-back-end.ts'
import { type GaugeUserOptions, KroStatusMeterGauge } from './index.ts'

afterEach(() => vi.restoreAllMocks())

/** Renders a gauge whose bar is 200 pixels long, or less with a label. Every character is 10 wide. */
function statusMeter([minValue, value, maxValue]: readonly number[], options: GaugeUserOptions = {}) {
  const { context } = testContext()
  const gauge = KroStatusMeterGauge.newInstance(context, null, null, options)
  context.getStage().addChild(gauge)
  gauge.render({ minValue, value, maxValue }, 202, 40)
  return gauge
}

/** Returns the start and end of the bar, or undefined if it is hidden. */
function barOf(gauge: KroStatusMeterGauge): number[] | undefined {
  const bar = gauge.__shapes[0] as KroRect | undefined
  return bar?.getVisible() ? [bar.getX(), bar.getX() + bar.getWidth()] : undefined
}

test.each([
  [
    [-50, -20, 50],
    [61, 101],
  ],
  [[-50, 0, 50], undefined],
  [
    [0, 150, 100],
    [1, 201],
  ],
  [[0, -5, 100], undefined],
  [
    [20, 50, 80],
    [1, 101],
  ],
  [
    [-80, -50, -20],
    [101, 201],
  ],
  [[0, 5, 0], undefined],
  [[50, 20, -50], undefined],
] as const)('a bar for the range and the value of %j runs along %j', (numbers, ends) => {
  expect(barOf(statusMeter(numbers))).toEqual(ends)
  vi.spyOn(KroStyleUtils, 'isLocaleR2L').mockReturnValue(true)
  expect(barOf(statusMeter(numbers))).toEqual(ends && [202 - ends[1], 202 - ends[0]])
})

test.each([
  [[0, 65, 100], '65', 201, [1, 168]],
  [[0, 9999, 9999], '9,999', 201, [1, 148]],
  // There is also room for a value beyond the range.
  [[0, 150_000, 9999], '150,000', 201, [1, 128]],
  // The bar keeps half of the width, so the number is smaller or shorter.
  [[0, 1e9, 1e9], '1,000,000,000', 201, [1, 98]],
  [[0, 123_456_789_000_000, 2e14], '123T', 201, [1, 98]],
  [[-2e8, -123_456_789, 2e8], '-123M', 51, [54, 148]],
  [[-100, -65, 100], '-65', 41, [44, 168]],
  [[-100, 65, 100], '65', 201, [44, 168]],
  [[-900, -450, -100], '-450', 41, [44, 201]],
  [[0, 65, 0], '65', 201, undefined],
] as const)('for %j the label %s ends at %d, and the bar gets the rest', (numbers, text, right, space) => {
  const gauge = statusMeter(numbers, { labelDisplay: 'on' })
  const label = gauge._container!.getChildAt(0) as KroText
  expect([label.getTextString(), label.getX()]).toEqual([text, right])
  const ends = [0, 300].map(x => gauge.GetValueAt(x, 0))
  expect(ends).toEqual(space ? [numbers[0], numbers[2]] : [null, null])
  if (space) expect(gauge.__axisInfo!.StartCoord).toBe(space[0])
  if (space) expect(gauge.__axisInfo!.EndCoord).toBe(space[1])
})
