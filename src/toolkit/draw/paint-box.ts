import type { KroFill } from './fills.ts'
import type { KroStroke } from './strokes.ts'

/**
 * Shapes of one look share what makes it: a drawing has thousands of shapes in few colours, and each gradient is an
 * element of the page. The next drawing takes over what it needs.
 */
export class KroPaintBox<Paint = KroFill | KroStroke> {
  #paints = new Map<string, Paint>()
  #former = new Map<string, Paint>()

  startDrawing(): void {
    this.#former = this.#paints
    this.#paints = new Map()
  }

  /** The look tells all that the paint depends on, as far as it can differ between drawings. */
  get<Own extends Paint>(look: string, make: () => Own): Own {
    const known = this.#paints.get(look)
    if (known) return known as Own
    const paint = (this.#former.get(look) as Own | undefined) ?? make()
    this.#paints.set(look, paint)
    return paint
  }
}
