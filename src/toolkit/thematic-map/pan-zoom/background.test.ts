import { expect, test } from 'vitest'
import type { KroRadialGradientFill } from '#toolkit'
import { backgroundFill } from './background.ts'

test.each([
  ['#7396C8', '#aecdea', 'rgb(115,150,200)', 1],
  ['rgba(0,0,0,0.5)', '#6b869e', 'rgb(0,0,0)', 0.5],
])('the background %s fades from white through %s', (color, tint, last, alpha) => {
  const fill = backgroundFill(color, 100, 200) as KroRadialGradientFill
  expect(fill.getColors()!.map(stop => stop.toLowerCase())).toEqual(['#ffffff', '#ffffff', tint, last])
  expect(fill.getAlphas()).toEqual([alpha, alpha, alpha, alpha])
  expect(fill.getBounds()).toEqual([-94.5, -35, 289, 340])
  expect(backgroundFill('none', 100, 200)).toBeUndefined()
})
