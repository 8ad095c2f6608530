import $ from 'jquery'

/** In pixels. */
export interface Size {
  width: number
  height: number
}

/** What is drawn in an element. */
export interface Fitted {
  /** Reads from the page what the next `draw` needs. */
  measure(): void
  draw(): void
}

const SIDES = ['width', 'height'] as const

/**
 * Finds the size of a drawing in its place, and gives it one where the place has none for it. Has that drawn anew when it
 * may have changed, also from none to some.
 */
export class Fitting {
  readonly #element: HTMLElement
  readonly #standard: Size
  readonly #observer: ResizeObserver
  /** As it was measured last. Absent as long as the element cannot be seen. */
  size: Size | undefined
  /** What the page says of the sides that were set here. */
  #replaced: { width?: string; height?: string } = {}

  constructor(element: HTMLElement, standard: Size, fitted: Fitted) {
    this.#element = element
    this.#standard = standard
    const refit = () => {
      fitted.measure()
      fitted.draw()
    }
    // Layouts tell what they hold of a new size before anybody sees it.
    $(element).on('resize', refit)
    this.#observer = new ResizeObserver(refit)
    this.#observer.observe(element)
    // A side that the place leaves free may follow the parent.
    this.#observer.observe(element.parentElement!)
  }

  measure(): void {
    this.size = this.#findSize()
  }

  #findSize(): Size | undefined {
    if (this.#element.getClientRects().length === 0) return undefined
    const { style } = this.#element
    Object.assign(style, this.#replaced)
    this.#replaced = {}
    const lengths = SIDES.map(side => {
      const own = $(this.#element)[side]()!
      if (own > 1) return own
      const around = this.#measureParent(side)
      const length = around > 1 ? around : this.#standard[side]
      this.#replaced[side] = style[side]
      style[side] = `${length}px`
      return length
    })
    return { width: lengths[0]!, height: lengths[1]! }
  }

  /** A height that the parent has from other children says nothing. */
  #measureParent(side: keyof Size): number {
    const parent = this.#element.parentElement!
    return side === 'height' && parent.childElementCount > 1 ? 0 : $(parent)[side]()!
  }

  end(): void {
    $(this.#element).off('resize')
    this.#observer.disconnect()
    this.size = undefined
  }
}
