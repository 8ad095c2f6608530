import { KroRectangle } from '../draw/values.ts'

/** The font of a text, as CSS names its parts. What is missing has the look of a text without a style. */
export interface TextFont {
  family?: string | undefined
  size?: string | number | undefined
  style?: string | undefined
  weight?: string | undefined
}

const DEFAULT_FAMILY = 'tahoma, sans-serif'
/** In pixels. */
const DEFAULT_SIZE = 11

export const DEFAULT_FONT = `${DEFAULT_SIZE}px ${DEFAULT_FAMILY}`

/** Where a text stands to its point. */
export interface TextPlace {
  x: number
  y: number
  /** The share of its width that lies left of the point. */
  shareLeft: number
  baseline: Baseline
}

export type Baseline = 'top' | 'middle' | 'bottom' | 'alphabetic'

/**
 * Measures without the page, so a drawing has its sizes before it is shown. Both back ends show texts as large as this
 * says.
 */
export function measureText(text: string, font: TextFont): KroRectangle {
  const { width, ascent, descent } = sizesOf(text, font)
  return new KroRectangle(0, 0, width, ascent + descent)
}

/** An empty text takes no room. */
export function boxOfText(text: string, font: TextFont, place: TextPlace): KroRectangle {
  const { width, ascent, descent, middle } = sizesOf(text, font)
  const left = place.x - width * place.shareLeft
  const above = { top: 0, middle: ascent - middle, bottom: ascent + descent, alphabetic: ascent }
  return new KroRectangle(left, place.y - above[place.baseline], width, width && ascent + descent)
}

interface TextSizes {
  width: number
  /** How far the font reaches above its baseline, and below it. */
  ascent: number
  descent: number
  /** How high the middle of small letters lies. */
  middle: number
}

function sizesOf(text: string, font: TextFont): TextSizes {
  surface ??= document.createElement('canvas').getContext('2d')!
  const css = cssFont(font)
  if (css !== current) {
    // A font that cannot be read would leave the former one.
    surface.font = DEFAULT_FONT
    surface.font = css
    current = css
    middle = surface.measureText('x').actualBoundingBoxAscent / 2
  }
  const { width, fontBoundingBoxAscent, fontBoundingBoxDescent } = surface.measureText(shownText(text))
  return { width, ascent: fontBoundingBoxAscent, descent: fontBoundingBoxDescent, middle }
}

let surface: CanvasRenderingContext2D | undefined
let current: string | undefined
let middle = 0

function cssFont({ family = DEFAULT_FAMILY, size, style = '', weight = '' }: TextFont): string {
  const length = Number(size ?? DEFAULT_SIZE)
  return `${style} ${weight} ${Number.isNaN(length) ? size : `${length}px`} ${family}`
}

/** As in all markup, white space counts as one blank, and none at the ends. */
function shownText(text: string): string {
  return text.replace(/[ \t\r\n]+/g, ' ').trim()
}
