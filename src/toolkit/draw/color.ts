import { KroObj } from '../core/obj.ts'
import { KroMath } from './math.ts'

/**
 * Parses, formats and derives colours. They are strings: "#rrggbb", "#aarrggbb" (alpha first), "rgb(r,g,b)",
 * "rgba(r,g,b,a)", a name from `COLOR_NAMES`, "none", or anything else that the browser accepts as a colour. For
 * invalid input the functions return some string or number, but never throw.
 */
export const KroColorUtils = {
  isColor,
  isRGBA: (color: string): boolean => color.startsWith('rgba('),
  getColorFromName: (name: string): string | undefined => COLOR_NAMES.get(name),

  getRed: (color: string): number => readRgb(color)[0],
  getGreen: (color: string): number => readRgb(color)[1],
  getBlue: (color: string): number => readRgb(color)[2],
  getAlpha,
  setRed: (color: string, red?: number): string => setChannel(color, 0, red),
  setGreen: (color: string, green?: number): string => setChannel(color, 1, green),
  setBlue: (color: string, blue?: number): string => setChannel(color, 2, blue),
  setAlpha: (color: string, alpha?: number): string => setChannel(color, 3, alpha),

  makeRGB,
  makeRGBA,
  makePound,
  getPound,
  getRGB,
  getRGBA,
  setRGB,

  getDarker,
  getBrighter,
  getPastel,
  getGrey,
  invert,
  hsv2rgb,
  rgb2hsv,
  interpolateColor,
  inferColor,
  getContrast,
  getReadable,
}
KroObj.createSubclass(KroColorUtils, KroObj, 'KroColorUtils')

/** Case-sensitive. Several values differ from the CSS colours of the same name. */
export const COLOR_NAMES: ReadonlyMap<string, string> = new Map([
  ['aqua', '#00FFFF'],
  ['black', '#000000'],
  ['blue', '#0000FF'],
  ['white', '#FFFFFF'],
  ['fuchsia', '#FF00FF'],
  ['gray', '#848284'],
  ['lime', '#00FF00'],
  ['maroon', '#840000'],
  ['green', '#008200'],
  ['navy', '#000084'],
  ['olive', '#848200'],
  ['red', '#FF0000'],
  ['silver', '#C6C3C6'],
  ['teal', '#008284'],
  ['yellow', '#FFFF00'],
  ['purple', '#800080'],
  ['cyan', '#00FFFF'],
  ['goldenrod', '#DAA520'],
  ['lightblue', '#ADD8E6'],
  ['lightyellow', '#FFFFE0'],
  ['orange', '#FFA500'],
  ['paleGoldenRod', '#EEE8AA'],
  ['paleturquoise', '#AFEEEE'],
  ['peachpuff', '#FFDAB9'],
  ['pink', '#FFC0CB'],
  ['tan', '#D2B48C'],
  ['thistle', '#D8BFD8'],
  ['transparent', 'rgba(255,255,255,0)'],
])

const DEFAULT_SHADE_FACTOR = 0.15

type Rgb = [red: number, green: number, blue: number]

const NO_RGB: Rgb = [Number.NaN, Number.NaN, Number.NaN]

/** Whether a text looks like a colour by its first characters or, with `valid`, is one by its values. */
function isColor(color?: string, valid = false): boolean {
  if (!color) return false
  if (!valid) return /^(#|rgba?\()/.test(color)
  const text = color.trimStart().toLowerCase()
  if (text.startsWith('#')) return /^#[0-9a-f]{6}$/.test(text)
  const [, alpha, list] = /^rgb(a?)\(([^)]*)\)/.exec(text) ?? []
  const values = list?.split(',').map(Number) ?? []
  const inRange = values.every((value, i) => !(value < 0 || value > (i < 3 ? 255 : 1)))
  return inRange && values.length === (alpha ? 4 : 3)
}

function getAlpha(color: string): number {
  if (color === 'none') return 0
  if (color.startsWith('#')) return readHex(color)?.alpha ?? 1
  const alpha = readList(inOwnForm(color))?.[3]
  return alpha === undefined ? 1 : Number.parseFloat(alpha)
}

/** A channel that is missing is `NaN`. */
function readRgb(color: string): Rgb {
  const text = inOwnForm(color)
  if (text.startsWith('#')) return readHex(text)?.rgb ?? NO_RGB
  const [red = '', green = '', blue = ''] = readList(text) ?? []
  return [Number.parseFloat(red), Number.parseFloat(green), Number.parseFloat(blue)]
}

const readColors = new Map<string, string>()

/** Returns the value of a colour name. Converts colours that only the browser can parse. */
function inOwnForm(color: string): string {
  const known = COLOR_NAMES.get(color) ?? readColors.get(color)
  if (known) return known
  if (color === 'none' || /^(#|rgba?\([^)%,]*,[^%]*$)/.test(color)) return color
  const read = readByBrowser(color)
  readColors.set(color, read)
  return read
}

/** Returns the text unchanged if it is no colour, or one that depends on its place in the page, such as a variable. */
function readByBrowser(color: string): string {
  const context = globalThis.document?.createElement('canvas').getContext('2d')
  if (!context) return color
  // The canvas ignores a colour that it cannot parse, and keeps the previous one.
  const [first, second] = ['black', 'white'].map(former => {
    context.fillStyle = former
    context.fillStyle = color
    return context.fillStyle
  })
  if (first !== second) return color
  context.fillRect(0, 0, 1, 1)
  const [red, green, blue, alpha] = context.getImageData(0, 0, 1, 1).data
  return makeRGBA(red, green, blue, Math.round((alpha! / 255) * 100) / 100)
}

/** Returns the values between the parentheses. */
function readList(color: string): string[] | undefined {
  return /\(([^)]*)/.exec(color)?.[1]?.split(',')
}

/** "#rgb" has one digit per channel. "#rr" and "#rrgg" leave out channels that are 0. */
function readHex(color: string): { rgb: Rgb; alpha: number } | undefined {
  const pair = (index: number) => Number.parseInt(color.slice(1 + 2 * index, 3 + 2 * index), 16)
  const digit = (index: number) => 17 * Number.parseInt(color.charAt(1 + index), 16)
  if (color.length > 7) return { rgb: [pair(1), pair(2), pair(3)], alpha: pair(0) / 255 }
  switch (color.length) {
    case 7:
      return { rgb: [pair(0), pair(1), pair(2)], alpha: 1 }
    case 5:
      return { rgb: [pair(0), pair(1), 0], alpha: 1 }
    case 4:
      return { rgb: [digit(0), digit(1), digit(2)], alpha: 1 }
    case 3:
      return { rgb: [pair(0), 0, 0], alpha: 1 }
  }
  return undefined
}

function setChannel(color: string, index: 0 | 1 | 2 | 3, value?: number): string {
  if (!color || value == null) return color
  const text = inOwnForm(color)
  if (text.startsWith('#')) {
    const rgb = readRgb(text)
    return index === 3 ? makeRGBA(...rgb, value) : makePound(...(rgb.with(index, value) as Rgb))
  }
  const values: (string | number)[] | undefined = readList(text)
  if (!values) return color
  values[index] = value
  const [red, green, blue, alpha] = values
  return text.startsWith('rgba(') || index === 3
    ? makeRGBA(red, green, blue, alpha)
    : makeRGB(red, green, blue)
}

/** A missing channel is 0. */
function makeRGB(red?: number | string, green?: number | string, blue?: number | string): string {
  return `rgb(${red || 0},${green || 0},${blue || 0})`
}

/** A missing channel is 0, a missing alpha 1. */
function makeRGBA(
  red?: number | string,
  green?: number | string,
  blue?: number | string,
  alpha?: number | string,
): string {
  return `rgba(${red || 0},${green || 0},${blue || 0},${alpha === 0 ? 0 : alpha || 1})`
}

/** The values are rounded, and must be between 0 and 255. */
function makePound(...rgb: Rgb): string {
  const hex = (value: number) => Math.round(value || 0).toString(16)
  return `#${rgb.map(value => hex(value).padStart(2, '0')).join('')}`
}

/** Converts a colour to "#rrggbb". Drops the alpha. */
function getPound(color: string): string {
  if (!color.startsWith('#')) return makePound(...readRgb(color))
  return color.length > 7 ? `#${color.slice(3, 9)}` : color
}

/** Drops the alpha. A name and "none" are returned unchanged. */
function getRGB(color: string): string {
  if (color.startsWith('#')) return `rgb(${readHex(color)?.rgb ?? ''})`
  const text = color.includes('(') ? inOwnForm(color) : color
  return text.startsWith('rgba(') ? `rgb(${text.slice(5, text.lastIndexOf(','))})` : text
}

/** A name and "none" are returned unchanged. */
function getRGBA(color: string): string {
  if (color.startsWith('#')) {
    const hex = readHex(color)
    return `rgba(${hex ? [...hex.rgb, hex.alpha] : ''})`
  }
  const text = color.includes('(') ? inOwnForm(color) : color
  return text.startsWith('rgb(') ? `rgba(${text.slice(4, -1)},1)` : text
}

/** Keeps the format of the colour, and the alpha of an "rgba" colour. */
function setRGB(color: string, red?: number, green?: number, blue?: number): string {
  if (color.startsWith('#')) return makePound(red ?? 0, green ?? 0, blue ?? 0)
  if (color.startsWith('rgba(')) return makeRGBA(red, green, blue, readList(color)?.at(-1))
  return makeRGB(red, green, blue)
}

/** Each channel is multiplied by the factor. */
function getDarker(color: string, factor?: number): string {
  const share = factor || DEFAULT_SHADE_FACTOR
  const [red, green, blue] = readRgb(color).map(channel => Math.max(0, Math.trunc(channel * share)))
  return makeRGBA(red, green, blue, getAlpha(color))
}

/** Each channel is divided by the factor, which is between 0 and 1. */
function getBrighter(color: string, factor?: number): string {
  const share = factor || DEFAULT_SHADE_FACTOR
  const least = Math.trunc(1 / (1 - share))
  const rgb = readRgb(color)
  const isBlack = rgb.every(channel => channel === 0)
  const [red, green, blue] = rgb.map(channel => {
    if (isBlack) return least
    return Math.min(255, Math.trunc((channel > 0 ? Math.max(channel, least) : channel) / share))
  })
  return makeRGBA(red, green, blue, getAlpha(color))
}

/** Mixes the colour with white. The factor is the share of white. */
function getPastel(color: string, factor = DEFAULT_SHADE_FACTOR): string {
  const [red, green, blue] = readRgb(color).map(channel =>
    Math.min(255, channel + Math.trunc((255 - channel) * factor)),
  )
  return makeRGBA(red, green, blue, getAlpha(color))
}

function getGrey(color: string): string {
  const [red, green, blue] = readRgb(color)
  const grey = Math.round(0.3 * red + 0.59 * green + 0.11 * blue)
  return setRGB(color, grey, grey, grey)
}

function invert(color: string): string {
  const [red, green, blue] = readRgb(color)
  const inverted: Rgb = [255 - red, 255 - green, 255 - blue]
  if (color.startsWith('#')) return makePound(...inverted)
  return color.startsWith('rgb(') ? makeRGB(...inverted) : makeRGBA(...inverted, getAlpha(color))
}

/** The hue is in degrees, saturation and value are from 0 to 100. Without a hue, the channels of a colour are `NaN`. */
function hsv2rgb(hue: number | undefined, sat: number, val: number): { r: number; g: number; b: number } {
  if (val === 0) return { r: 0, g: 0, b: 0 }
  const h = ((((hue ?? Number.NaN) % 360) + 360) % 360) / 60
  const s = sat / 100
  const v = val / 100
  const sector = Math.floor(h)
  const f = h - sector
  const p = v * (1 - s)
  const q = v * (1 - s * f)
  const t = v * (1 - s * (1 - f))
  const sectors: Rgb[] = [
    [v, t, p],
    [q, v, p],
    [p, v, t],
    [p, q, v],
    [t, p, v],
    [v, p, q],
  ]
  const [r, g, b] = sectors[sector] ?? NO_RGB
  return { r: Math.floor(r * 255), g: Math.floor(g * 255), b: Math.floor(b * 255) }
}

/** A grey has no hue. */
function rgb2hsv(red: number, green: number, blue: number): { h: number | undefined; s: number; v: number } {
  const [r, g, b] = [red / 255, green / 255, blue / 255]
  const least = Math.min(r, g, b)
  const most = Math.max(r, g, b)
  if (least === most) return { h: undefined, s: 0, v: most * 100 }
  const range = most - least
  const sixths = r === least ? 3 - (g - b) / range : g === least ? 5 - (b - r) / range : 1 - (r - g) / range
  return {
    h: Math.floor(sixths * 60) % 360,
    s: Math.floor((range / most) * 100),
    v: Math.floor(most * 100),
  }
}

function interpolateColor(from: string, to: string, percent: number): string {
  const target = readRgb(to)
  const [red, green, blue] = readRgb(from).map((channel, i) =>
    Math.round(KroMath.interpolateNumber(channel, target[i]!, percent)),
  )
  return makeRGBA(red, green, blue, KroMath.interpolateNumber(getAlpha(from), getAlpha(to), percent))
}

/** Applies the change that turns `base1` into `base2` to another colour. */
function inferColor(base1: string, base2: string, color: string): string {
  if (base1 === base2) return color
  if (color === base1) return base2
  const before = readRgb(base1)
  const after = readRgb(base2)
  const [red, green, blue] = readRgb(color).map((channel, i) => {
    if (before[i] === after[i]) return channel
    return Math.min(255, (after[i]! / (before[i] || 1)) * channel)
  }) as Rgb
  return makePound(red, green, blue)
}

/** Returns 1 for equal colours, and up to 21 for black and white. Text is easy to read from 4.5 on. */
function getContrast(one: string, other: string): number {
  const [darker, lighter] = [getLuminance(one), getLuminance(other)].sort((a, b) => a - b)
  return (lighter! + 0.05) / (darker! + 0.05)
}

function getLuminance(color: string): number {
  const [red, green, blue] = readRgb(color).map(channel => {
    const share = channel / 255
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

/** Returns a readable colour for text on a background: the wanted one if its contrast suffices, or else white or black. */
function getReadable(letters: string, ground: string): string {
  if (getContrast(letters, ground) >= 4.5) return letters
  return getContrast('#FFFFFF', ground) > getContrast('#000000', ground) ? '#FFFFFF' : '#000000'
}
