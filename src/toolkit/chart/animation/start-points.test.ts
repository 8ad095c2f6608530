import { expect, test } from 'vitest'
import { flattenArea, flattenBar, flattenLine } from './start-points.ts'

test('bars start at the baseline, stacked ones with both ends', () => {
  const upright = [0, 120, 10, 120, 10, 150, 0, 150]
  expect(flattenBar(upright, 200, false, false)).toEqual([0, 200, 10, 200, 10, 150, 0, 150])
  expect(flattenBar(upright, 200, false, true)).toEqual([0, 200, 10, 200, 10, 200, 0, 200])
  const lying = [120, 0, 120, 10, 5, 10, 5, 0]
  expect(flattenBar(lying, 5, true, false)).toEqual([5, 0, 5, 10, 5, 10, 5, 0])
})

test('an area starts on its baseline, a line at its mean height without the extremes', () => {
  expect(flattenArea([0, 20, 10, 30, 10, 90, 0, 90])).toEqual([0, 90, 10, 90, 10, 90, 0, 90])
  expect(flattenLine([0, 10, 1, 50, 2, 20, 3, 40])).toEqual([0, 30, 1, 30, 2, 30, 3, 30])
  expect(flattenLine([0, -10, 1, -20, 2, -30])).toEqual([0, -20, 1, -20, 2, -20])
  expect(flattenLine([0, 100, 50, 20])).toEqual([0, 100, 0, 100])
  expect(flattenLine([5, 7])).toEqual([5, 7])
})
