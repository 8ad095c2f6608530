import {
  type KroContext,
  KroCSSStyle,
  type KroFill,
  type KroMarker,
  KroMarkerGradient,
  KroPaintBox,
  KroPatternFill,
  KroSolidFill,
  KroSolidStroke,
} from '#toolkit'
import { KroMapDataMarker } from '../objects/data-marker.ts'
import { KroMapArea } from '../objects/map-area.ts'
import { LabelStyle } from '../objects/map-label.ts'

/** The look of an area or a marker. */
export interface Look {
  fill: KroFill
  stroke: KroSolidStroke
  /** The border colour of the tooltip. */
  color: string | undefined
}

/**
 * Converts the inline styles of documents to paints. Equal styles share their paints, so that objects whose look has
 * not changed are not repainted.
 */
export class Looks {
  readonly #context: KroContext
  readonly #areas = new KroPaintBox<Look>()
  readonly #markers = new KroPaintBox<Look & { gradient: boolean; opacity: number }>()
  readonly #labels = new KroPaintBox<LabelStyle>()
  readonly #strokes = new KroPaintBox<KroSolidStroke>()

  constructor(context: KroContext) {
    this.#context = context
  }

  startDocument(): void {
    for (const box of [this.#areas, this.#markers, this.#labels, this.#strokes]) box.startDrawing()
  }

  ofArea(style = ''): Look {
    return this.#areas.get(style, () => {
      const css = new KroCSSStyle(style)
      const { _DEFAULT_FILL_COLOR, _DEFAULT_STROKE_ALPHA, _DEFAULT_STROKE_COLOR, _DEFAULT_STROKE_WIDTH } =
        KroMapArea
      const color = css.getStyle('border-color') || _DEFAULT_STROKE_COLOR
      const width = Number.parseFloat(css.getStyle('border-width') ?? '')
      return {
        ...readFill(css, _DEFAULT_FILL_COLOR, 1),
        stroke: this.#strokeOf(color, _DEFAULT_STROKE_ALPHA, width >= 0 ? width : _DEFAULT_STROKE_WIDTH),
      }
    })
  }

  /** A gradient depends on the marker, so it is not shared. */
  ofMarker(style: string, marker: KroMarker): Look {
    const look = this.#markers.get(style, () => {
      const css = new KroCSSStyle(style)
      const own = KroMapDataMarker
      const fill = readFill(css, own.DEFAULT_MARKER_COLOR, own.DEFAULT_MARKER_ALPHA)
      const { DEFAULT_MARKER_STROKE_COLOR: color, DEFAULT_MARKER_STROKE_WIDTH: width } = own
      const gradient = css.getStyle('gradient') === 'true' && !!fill.color
      return { ...fill, gradient, stroke: this.#strokeOf(color, own.DEFAULT_MARKER_ALPHA, width) }
    })
    if (!look.gradient) return look
    return { ...look, fill: KroMarkerGradient.createMarkerGradient(look.color!, marker, look.opacity) }
  }

  ofLabel(style = ''): LabelStyle {
    return this.#labels.get(style, () => new LabelStyle(this.#context, style))
  }

  #strokeOf(color: string, alpha: number, width: number): KroSolidStroke {
    return this.#strokes.get([color, alpha, width].join(), () => new KroSolidStroke(color, alpha, width))
  }
}

function readFill(style: KroCSSStyle, defaultColor: string, defaultOpacity: number) {
  const background = style.getStyle('background-color')
  const pattern = style.getStyle('pattern')
  const patternColor = style.getStyle('pattern-color')
  const ownOpacity = Number.parseFloat(style.getStyle('opacity') ?? '')
  const opacity = Number.isNaN(ownOpacity) ? defaultOpacity : ownOpacity
  return {
    fill: pattern
      ? new KroPatternFill(pattern, patternColor, background)
      : new KroSolidFill(background || defaultColor, opacity),
    color: background || patternColor,
    opacity,
  }
}
