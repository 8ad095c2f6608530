import { expect, test } from 'vitest'
import { KroColorUtils as colors } from './color.ts'

test.each([
  ['#1a2b3c', 'rgb(26,43,60)', 'rgba(26,43,60,1)', 1],
  ['#f00', 'rgb(255,0,0)', 'rgba(255,0,0,1)', 1],
  ['#1a2b', 'rgb(26,43,0)', 'rgba(26,43,0,1)', 1],
  ['#80ff0000', 'rgb(255,0,0)', 'rgba(255,0,0,0.5019607843137255)', 128 / 255],
  ['rgb(1,2,3)', 'rgb(1,2,3)', 'rgba(1,2,3,1)', 1],
  ['rgba(1,2,3,0.5)', 'rgb(1,2,3)', 'rgba(1,2,3,0.5)', 0.5],
  ['none', 'none', 'none', 0],
  ['red', 'red', 'red', 1],
])('%s is converted to every format', (color, rgb, rgba, alpha) => {
  expect(colors.getRGB(color)).toBe(rgb)
  expect(colors.getRGBA(color)).toBe(rgba)
  expect(colors.getAlpha(color)).toBe(alpha)
})

test('setting a channel keeps the format of the colour, and the text of the other values', () => {
  expect(colors.setRed('#1a2b3c', 255)).toBe('#ff2b3c')
  expect(colors.setRed('#80ff0000', 16)).toBe('#100000')
  expect(colors.setAlpha('#ff0000', 0.5)).toBe('rgba(255,0,0,0.5)')
  expect(colors.setAlpha('#80ff0000', 0)).toBe('rgba(255,0,0,0)')
  expect(colors.setAlpha('rgb(1, 2, 3)', 0.5)).toBe('rgba(1, 2, 3,0.5)')
  expect(colors.setAlpha('rgb(1,2,3)')).toBe('rgb(1,2,3)')
  expect(colors.setAlpha('none', 0.5)).toBe('none')
  expect(colors.setRGB('rgba(1,2,3,0.5)', 171, 205, 239)).toBe('rgba(171,205,239,0.5)')
  expect(colors.setRGB('#000000', 171, 205, 239)).toBe('#abcdef')
})

test('a missing channel becomes 0, and a missing alpha 1', () => {
  expect(colors.makeRGB(1, Number.NaN, undefined)).toBe('rgb(1,0,0)')
  expect(colors.makeRGBA(1, 2, 3)).toBe('rgba(1,2,3,1)')
  expect(colors.makePound(255, 0, 10.4)).toBe('#ff000a')
})

test('shades', () => {
  expect(colors.getDarker('#ffffff')).toBe('rgba(38,38,38,1)')
  expect(colors.getDarker('#ffffff', 0.9)).toBe('rgba(229,229,229,1)')
  expect(colors.getDarker('red', 0.5)).toBe('rgba(127,0,0,1)')
  expect(colors.getBrighter('#000000')).toBe('rgba(1,1,1,1)')
  expect(colors.getBrighter('#1a2b3c', 0.5)).toBe('rgba(52,86,120,1)')
  expect(colors.getBrighter('rgb(1,0,0)', 0.5)).toBe('rgba(4,0,0,1)')
  expect(colors.getPastel('#000000')).toBe('rgba(38,38,38,1)')
  expect(colors.getPastel('#000000', 0)).toBe('rgba(0,0,0,1)')
  expect(colors.getGrey('#ff0000')).toBe('#4d4d4d')
  expect(colors.invert('#1a2b3c')).toBe('#e5d4c3')
  expect(colors.invert('rgba(0,0,0,0.5)')).toBe('rgba(255,255,255,0.5)')
})

test('hues wrap around, and a grey has none', () => {
  expect(colors.hsv2rgb(120, 100, 100)).toEqual({ r: 0, g: 255, b: 0 })
  expect(colors.hsv2rgb(30, 100, 50)).toEqual({ r: 127, g: 63, b: 0 })
  expect(colors.hsv2rgb(360, 100, 100)).toEqual(colors.hsv2rgb(0, 100, 100))
  expect(colors.hsv2rgb(-240, 100, 100)).toEqual(colors.hsv2rgb(120, 100, 100))
  expect(colors.rgb2hsv(255, 0, 0)).toEqual({ h: 0, s: 100, v: 100 })
  expect(colors.rgb2hsv(0, 0, 255)).toEqual({ h: 240, s: 100, v: 100 })
  expect(colors.rgb2hsv(128, 128, 128)).toEqual({ h: undefined, s: 0, v: 50.19607843137255 })
})

test('a colour between two others', () => {
  expect(colors.interpolateColor('#000000', '#ffffff', 0.5)).toBe('rgba(128,128,128,1)')
  expect(colors.interpolateColor('rgba(0,0,0,0)', 'rgba(0,0,0,1)', 0.25)).toBe('rgba(0,0,0,0.25)')
})

test('an inferred colour follows the change between two others, and is always valid', () => {
  expect(colors.inferColor('#c8c8c8', '#6e6e6e', '#ff8c3c')).toBe('#8c4d21')
  expect(colors.inferColor('#101010', '#808080', '#ff8c3c')).toBe('#ffffff')
  expect(colors.inferColor('#101010', '#101010', 'red')).toBe('red')
  expect(colors.inferColor('#101010', '#808080', '#101010')).toBe('#808080')
})

test.each([
  ['#123456', true, true],
  ['#12345g', true, false],
  ['red', false, false],
  ['RGB(1,2,3)', false, true],
  ['  rgb(1,2,3)', false, true],
  ['rgba(1,2,3,1.5)', true, false],
  ['rgba(1,2,3)', true, false],
  ['rgb(1,2,300)', true, false],
  [undefined, false, false],
])('isColor(%s) is %s by its beginning and %s by its values', (color, beginning, values) => {
  expect(colors.isColor(color)).toBe(beginning)
  expect(colors.isColor(color, true)).toBe(values)
})
