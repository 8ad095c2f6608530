import $ from 'jquery'

/** In pixels. */
export interface Size {
  width: number
  height: number
}

/** Something that is drawn in an element. */
export interface Fitted {
  /** Reads everything from the page that the next `draw` needs. */
  measure(): void
  draw(): void
}

const SIDES = ['width', 'height'] as const

/**
 * Finds the size of a drawing from its element, and sets one where the layout defines none. Draws again when the size
 * may have changed, and also when it is first known.
 */
export class Fitting {
  readonly #element: HTMLElement
  readonly #standard: Size
  readonly #observer: ResizeObserver
  /** The last measured size. Undefined while the element is not visible. */
  size: Size | undefined
  /** The page's own styles for the sides that were set here. */
  #replaced: { width?: string; height?: string } = {}

  constructor(element: HTMLElement, standard: Size, fitted: Fitted) {
    this.#element = element
    this.#standard = standard
    const refit = () => {
      fitted.measure()
      fitted.draw()
    }
    // Layouts trigger this event on their contents before a new size becomes visible.
    $(element).on('resize', refit)
    this.#observer = new ResizeObserver(refit)
    this.#observer.observe(element)
    // A side that the layout does not define may depend on the parent.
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

  /** The height of a parent with other children does not tell how much room there is for this one. */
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
