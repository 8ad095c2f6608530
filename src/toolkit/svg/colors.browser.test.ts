import { expect, test } from 'vitest'
import { cssColor } from './elements.ts'

test.each([
  ['#336699', '#336699'],
  ['#80336699', 'rgba(51,102,153,0.5019607843137255)'],
  ['rgb(1 2 3 / 50%)', 'rgb(1 2 3 / 50%)'],
  ['tomato', 'tomato'],
  ['var(--zov-accent)', 'var(--zov-accent)'],
  ['url(http://foreign.example/a.svg#a)', undefined],
  ['red url(//foreign.example/#a)', undefined],
  ['', undefined],
])('%j paints %j', (color, painted) => {
  expect(cssColor(color)).toBe(painted)
})
