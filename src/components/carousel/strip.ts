import type { Geometry, Place } from './geometry.ts'
import { type Move, ZovNylElementAnimator } from './support/element-animator.ts'

/** The stacking order of the item in the middle. */
const IN_FRONT = 3000

/**
 * Shows the items in their places. Only visible items are displayed and moved, so the number of items does not matter.
 */
export class Strip {
  #items: readonly HTMLElement[]
  readonly #caption: HTMLElement
  /** A new value takes effect the next time that the items are placed. */
  geometry: Geometry
  /** The index of the item in the middle, or a fraction between two items while the strip is dragged. */
  #position = 0
  /** The indexes of the displayed items, and of those that remain when the strip has stopped. */
  #displayed: ReadonlySet<number> = new Set()
  #staying: ReadonlySet<number> = new Set()
  #animator: ZovNylElementAnimator | undefined

  constructor(items: readonly HTMLElement[], caption: HTMLElement, geometry: Geometry) {
    this.#items = items
    this.#caption = caption
    this.geometry = geometry
  }

  get position(): number {
    return this.#position
  }

  get displayed(): ReadonlySet<number> {
    return this.#displayed
  }

  /** Replaces the items, and places them around a position. Animations continue. */
  setItems(items: readonly HTMLElement[], position: number): void {
    const shown = new Set([...this.#displayed].map(index => this.#items[index]!))
    this.#items = items
    this.#displayed = new Set()
    const staying = this.geometry.findVisible(position, items.length)
    const places = new Map(staying)
    for (const [index, item] of items.entries()) {
      if (shown.has(item) && !places.has(index)) places.set(index, this.geometry.placeAt(index - position))
    }
    this.#show(position, places, staying)
    this.#caption.style.opacity = ''
    if (!this.#animator) this.stop()
  }

  /** Places the items around a position, without an animation. */
  arrange(position: number): void {
    const places = this.geometry.findVisible(position, this.#items.length)
    this.#show(position, places, places)
    this.#caption.style.opacity = ''
    this.stop()
  }

  /**
   * Animates the items from where they are to their places around the one at an index. One item may be shown in full
   * size there.
   */
  turn(index: number, duration: number, done: () => void, poppedOut?: number): void {
    const staying = this.geometry.findVisible(index, this.#items.length)
    const places = new Map<number, Place>()
    for (const moving of [...this.#displayed, ...staying.keys()]) {
      places.set(moving, this.geometry.placeAt(moving - index))
    }
    if (poppedOut !== undefined) places.set(poppedOut, this.geometry.popOutAt(poppedOut - index))

    const moves = [...places.keys()].flatMap(moving => this.#startsOf(moving))
    moves.push({ element: this.#caption, from: read(this.#caption, 'opacity') })
    this.#animator?.stop()
    this.#show(index, places, staying)
    this.#caption.style.opacity = poppedOut === undefined ? '' : '0'
    if (poppedOut !== undefined) this.#items[poppedOut]!.style.zIndex = String(IN_FRONT + 1)
    this.#animator = new ZovNylElementAnimator(moves, duration, () => {
      this.stop()
      done()
    })
  }

  /** Ends the animation. The items are at their final places then. */
  stop(): void {
    this.#animator?.stop()
    this.#animator = undefined
    for (const index of this.#displayed) {
      if (!this.#staying.has(index)) this.#items[index]!.style.display = ''
    }
    this.#displayed = this.#staying
  }

  #show(position: number, places: ReadonlyMap<number, Place>, staying: ReadonlyMap<number, Place>): void {
    for (const [index, { shade, ...box }] of places) {
      const item = this.#items[index]!
      const zIndex = String(IN_FRONT - Math.round(Math.abs(index - position)))
      Object.assign(item.style, { display: 'block', zIndex, ...frameOf(box) })
      overlayOf(item).style.opacity = String(shade)
    }
    this.#position = position
    this.#displayed = new Set([...this.#displayed, ...places.keys()])
    this.#staying = new Set(staying.keys())
  }

  /** Returns where an item and its overlay start to move. An item that is not displayed starts outside the view. */
  #startsOf(index: number): Move[] {
    const item = this.#items[index]!
    const overlay = overlayOf(item)
    if (this.#displayed.has(index)) {
      return [
        { element: item, from: read(item, 'left', 'top', 'width', 'height') },
        { element: overlay, from: read(overlay, 'opacity') },
      ]
    }
    const { shade, ...box } = this.geometry.placeAt(index - this.#position)
    return [
      { element: item, from: frameOf(box) },
      { element: overlay, from: { opacity: shade } },
    ]
  }
}

function frameOf({ left, top, size }: Omit<Place, 'shade'>): Record<string, string> {
  return { left: `${left}px`, top: `${top}px`, width: `${size}px`, height: `${size}px` }
}

function read(element: HTMLElement, ...names: string[]): Keyframe {
  const style = getComputedStyle(element)
  return Object.fromEntries(names.map(name => [name, style.getPropertyValue(name)]))
}

function overlayOf(item: HTMLElement): HTMLElement {
  return item.lastElementChild as HTMLElement
}
