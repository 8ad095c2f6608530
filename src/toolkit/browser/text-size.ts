import { KroObj } from '../core/obj.ts'
import { KroRectangle } from '../draw/values.ts'
import { KroAgent } from './agent.ts'

/** How a text looks, by the names of the SVG attributes. Missing values are those of a text without a style. */
export type TextLook = Partial<Record<TextLookName, string | number | undefined>>

export type TextLookName =
  | 'font-family'
  | 'font-size'
  | 'font-style'
  | 'font-weight'
  | 'text-decoration'
  | 'text-anchor'
  | 'dominant-baseline'

const DEFAULT_FAMILY = 'tahoma, sans-serif'
/** In pixels. */
const DEFAULT_SIZE = 11
const DEFAULT_FONT = `${DEFAULT_SIZE}px ${DEFAULT_FAMILY}`
const SHIELD = `font: ${DEFAULT_FONT}; letter-spacing: normal; word-spacing: normal; text-transform: none`

/** One line of text on the screen: its left edge, its baseline and its size. */
export interface PlacedLine {
  x: number
  baseline: number
  width: number
  /** How far the font extends above and below its baseline. */
  ascent: number
  descent: number
}

/**
 * Measures texts without the page, so that a drawing knows its sizes before it is shown. Both back ends show texts at
 * the positions and in the sizes that this returns.
 */
export const KroTextSizes = {
  /** Makes the texts within an element look as they were measured, whatever styles the surrounding page has. */
  shieldTexts({ style }: SVGElement): void {
    style.cssText = SHIELD
  },

  placeLine(text: string, look: TextLook, x = 0, y = 0): PlacedLine {
    const { ascent, descent, middle } = metricsOf(KroTextSizes.cssFont(look))
    const { width } = surface!.measureText(KroTextSizes.shownText(text))
    const baseline = BASELINES.get(look['dominant-baseline'])?.(ascent, descent, middle) ?? 0
    return { x: x - width * shareLeftOf(look['text-anchor']), baseline: y + baseline, width, ascent, descent }
  },

  /** Returns the box around a line. An empty text takes no space. */
  boxOfLine(text: string, look: TextLook, x: number, y: number): KroRectangle {
    const line = KroTextSizes.placeLine(text, look, x, y)
    const height = line.width && line.ascent + line.descent
    return new KroRectangle(line.x, line.baseline - line.ascent, line.width, height)
  },

  cssFont(look: TextLook): string {
    const {
      'font-family': family = DEFAULT_FAMILY,
      'font-size': size = DEFAULT_SIZE,
      'font-style': style = '',
      'font-weight': weight = '',
    } = look
    return `${style} ${weight} ${absoluteSize(size)} ${family}`
  },

  /** Depends on the first letter, so that "C++" reads from left to right on Arabic pages, too. */
  directionOf: (text: string): 'ltr' | 'rtl' =>
    RIGHT_TO_LEFT.test(/\p{L}/u.exec(text)?.[0] ?? '') ? 'rtl' : 'ltr',

  /** Collapses and trims white space, as all markup does. Data may have a number in place of a text. */
  shownText: (text: string): string =>
    String(text)
      .replace(/[ \t\r\n]+/g, ' ')
      .trim(),
}
KroObj.createSubclass(KroTextSizes, KroObj, 'KroTextSizes')

/** The letters of Hebrew, Arabic and related scripts. */
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/

/** Converts relative font sizes to pixels, as a canvas would relate them to its own font. */
function absoluteSize(size: string | number): string {
  const share = SHARES_OF_FONT.get(/[a-z%]*$/i.exec(`${size}`)![0].toLowerCase())
  return share ? `${Number.parseFloat(`${size}`) * share}px` : `${size}`
}

/** The size of each unit in pixels. */
const SHARES_OF_FONT = new Map([
  ['', 1],
  ['em', DEFAULT_SIZE],
  ['%', DEFAULT_SIZE / 100],
])

/** How far the baseline of a text lies below its position. */
const BASELINES = new Map<unknown, (ascent: number, descent: number, middle: number) => number>([
  ['text-before-edge', ascent => ascent],
  ['middle', (_ascent, _descent, middle) => middle],
  ['text-after-edge', (_ascent, descent) => -descent],
])

/** Returns how much of a text lies to the left of its anchor. A right-to-left text starts at its right edge. */
function shareLeftOf(anchor: unknown): number {
  if (anchor === 'middle') return 0.5
  return (anchor === 'end') === KroAgent.getAgent().isRightToLeft() ? 0 : 1
}

let surface: CanvasRenderingContext2D | undefined
let metrics = { font: '', ascent: 0, descent: 0, middle: 0 }

/** Returns the metrics that all texts in a font share. Caches the last ones, as many texts in a row use one font. */
function metricsOf(font: string): typeof metrics {
  if (font === metrics.font) return metrics
  surface ??= document.createElement('canvas').getContext('2d')!
  // An invalid font is ignored, and would leave the previous one in place.
  surface.font = DEFAULT_FONT
  surface.font = font
  const { fontBoundingBoxAscent, fontBoundingBoxDescent, actualBoundingBoxAscent } = surface.measureText('x')
  metrics = {
    font,
    ascent: fontBoundingBoxAscent,
    descent: fontBoundingBoxDescent,
    middle: actualBoundingBoxAscent / 2,
  }
  return metrics
}
