import { expect, test } from 'vitest'
import type { AxisData } from '#axis'
import { testContext } from '../../display/test-back-end.ts'
import { KroChartAxis } from './chart-axis.ts'

const DAY = 86_400_000
const days = { timeAxisType: 'enabled', minDataValue: 0, maxDataValue: 10 * DAY }

test.each<[string, AxisData, number | undefined, number]>([
  ['a share of the axis between groups', { groups: ['A', 'B', 'C', 'D'] }, undefined, 100],
  ['the whole axis for a lone group', { groups: ['A'] }, undefined, 300],
  ['the least step between times', days, 2 * DAY, 60],
  ['the whole axis for a single time', { ...days, maxDataValue: 0 }, undefined, 300],
  ['nothing among numbers', { minDataValue: 0, maxDataValue: 10 }, undefined, 0],
])('a group is as wide as %s', (_, data, timeStep, width) => {
  const { context } = testContext()
  const axis = new KroChartAxis(context, null, null, { position: 'bottom' })
  context.getStage().addChild(axis)
  axis.setTimeStep(timeStep)
  axis.render(data, 300, 50)
  expect(axis.getGroupWidth()).toBeCloseTo(width)
})
