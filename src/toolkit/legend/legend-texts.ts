import { type KroContext, KroCSSStyle, type KroRectangle, KroText } from '#toolkit'

/**
 * Creates the texts of a legend and caches their sizes, as a legend may be laid out several times before it is drawn.
 * Styles are inline CSS.
 */
export class LegendTexts {
  readonly #context: KroContext
  readonly #looks = new Map<string, Look>()

  constructor(context: KroContext) {
    this.#context = context
  }

  newText(text: string, style: string | null | undefined): KroText {
    const shape = new KroText(this.#context, text, 0, 0)
    shape.setCSSStyle(this.#lookOf(style).style)
    return shape
  }

  measure(text: string, style: string | null | undefined): KroRectangle {
    const { meter, sizes } = this.#lookOf(style)
    const size = sizes.get(text) ?? meter.measureText(text)
    sizes.set(text, size)
    return size
  }

  #lookOf(inlineStyle: string | null | undefined): Look {
    const known = this.#looks.get(inlineStyle ?? '')
    if (known) return known
    const style = new KroCSSStyle(inlineStyle ?? undefined)
    const meter = new KroText(this.#context)
    meter.setCSSStyle(style)
    const look = { style, meter, sizes: new Map<string, KroRectangle>() }
    this.#looks.set(inlineStyle ?? '', look)
    return look
  }
}

interface Look {
  style: KroCSSStyle
  meter: KroText
  sizes: Map<string, KroRectangle>
}
