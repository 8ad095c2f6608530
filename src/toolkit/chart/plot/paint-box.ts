import type { KroFill, KroStroke } from '#toolkit'

/**
 * Shapes of one look share one paint: a drawing has thousands of shapes in few colours, and each gradient is an element
 * of the page. The next drawing takes over what it needs.
 */
export class PaintBox {
  _paints = new Map<string, KroFill | KroStroke>()
  _former = new Map<string, KroFill | KroStroke>()

  startDrawing(): void {
    this._former = this._paints
    this._paints = new Map()
  }

  /** The look tells all that the paint depends on, beside the options of the chart. */
  get<Paint extends KroFill | KroStroke>(look: string, make: () => Paint): Paint {
    let paint = this._paints.get(look) ?? this._former.get(look)
    if (!paint) paint = make()
    this._paints.set(look, paint)
    return paint as Paint
  }
}
