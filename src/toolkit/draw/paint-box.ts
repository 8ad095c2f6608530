import type { KroFill } from './fills.ts'
import type { KroStroke } from './strokes.ts'

/**
 * Lets shapes with the same look share a paint. A drawing has thousands of shapes in a few colours, and each gradient
 * is an element of the page. The next drawing reuses the paints that it needs.
 */
export class KroPaintBox<Paint = KroFill | KroStroke> {
  #paints = new Map<string, Paint>()
  #former = new Map<string, Paint>()

  startDrawing(): void {
    this.#former = this.#paints
    this.#paints = new Map()
  }

  /** `look` is the key of the paint. It must contain everything about the paint that can change between drawings. */
  get<Own extends Paint>(look: string, make: () => Own): Own {
    const known = this.#paints.get(look)
    if (known) return known as Own
    const paint = (this.#former.get(look) as Own | undefined) ?? make()
    this.#paints.set(look, paint)
    return paint
  }
}
