import { expect, test } from 'vitest'
import { KroColorUtils as colors } from './color.ts'

test.each([
  ['tomato', 'rgba(255,99,71,1)', 1],
  ['SteelBlue', 'rgba(70,130,180,1)', 1],
  ['hsl(120 100% 25%)', 'rgba(0,128,0,1)', 1],
  ['rgb(255 0 0 / 40%)', 'rgba(255,0,0,0.4)', 0.4],
  ['rgba(70,130,180,40%)', 'rgba(70,130,180,0.4)', 0.4],
  ['rgb(100%,20%,0%)', 'rgba(255,51,0,1)', 1],
  ['no colour', 'rgba(0,0,0,1)', 1],
])('%s is parsed as in the browser', (color, shade, alpha) => {
  expect(colors.getDarker(color, 1)).toBe(shade)
  expect(colors.getAlpha(color)).toBe(alpha)
  expect(colors.getPastel(colors.getRGB(color), 0)).toBe(shade.replace('0.4', '1'))
})

test('a colour that depends on the page is left to the browser', () => {
  expect(colors.getRGB('var(--zov-accent)')).toBe('var(--zov-accent)')
})
