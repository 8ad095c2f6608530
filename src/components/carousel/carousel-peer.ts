import $ from 'jquery'
import { setClientState } from '#page'
import { TEXT_CHANGE } from './carousel-item.ts'
import type { CarouselElements } from './elements.ts'
import { Geometry } from './geometry.ts'
import type { CarouselSettings } from './settings.ts'
import { showPosition } from './spin-controls.ts'
import { Strip } from './strip.ts'
import { severe } from './support/logger.ts'

const SPIN_DURATION = 500
const POP_OUT_DURATION = 200

/** Knows which item is the current one, and turns the strip when another one becomes current. */
export class ZovNylCarouselPeer {
  readonly settings: CarouselSettings
  readonly elements: CarouselElements
  readonly isRtl = document.documentElement.dir === 'rtl'
  readonly #id: string
  /** The wrapped items, one for each row. */
  #items: readonly HTMLElement[]
  #current = 0
  #poppedOut: number | undefined
  /** Absent until the carousel has a size. */
  #strip: Strip | undefined

  constructor(
    id: string,
    settings: CarouselSettings,
    elements: CarouselElements,
    items: readonly HTMLElement[],
  ) {
    this.#id = id
    this.settings = settings
    this.elements = elements
    this.#items = items
    if (items.length === 0) return
    const { currentItemKey } = settings
    const known = items.findIndex(item => keyOf(item) === currentItemKey)
    this.#markCurrent(Math.max(known, 0))
    if (known < 0 && currentItemKey !== undefined) this.#rememberCurrent()
    elements.view.addEventListener(TEXT_CHANGE, () => this.#showText())
    // Also tells when a hidden carousel is shown.
    new ResizeObserver(() => this.#resize()).observe(elements.view)
  }

  /**
   * Goes on with other rows. The item that is shown stays so, wherever it stands now; when it has gone, its neighbour
   * follows. With a key, the page asks for another one.
   */
  setItems(items: readonly HTMLElement[], wantedKey?: string): void {
    const shown = this.currentItem
    const there = new Set(items)
    const nearest = [...this.#items.slice(this.#current), ...this.#items.slice(0, this.#current).reverse()]
    const next = nearest.find(item => there.has(item)) ?? items[0]!
    const wanted = items.find(item => keyOf(item) === wantedKey) ?? next
    if (wanted !== shown) setCurrent(shown, false)
    this.#items = items
    this.#current = items.indexOf(wanted)
    this.#markCurrent(this.#current)
    this.#rememberCurrent()
    this.#poppedOut = undefined
    this.#strip?.setItems(items, this.#current)
  }

  get count(): number {
    return this.#items.length
  }

  get current(): number {
    return this.#current
  }

  /** What is at the side takes no focus. */
  get currentItem(): HTMLElement {
    return this.#items[this.#current]!
  }

  get isVertical(): boolean {
    return this.settings.orientation === 'vertical'
  }

  /** The position of the displayed item that an element is part of. */
  findItem(target: EventTarget | null): number | undefined {
    const displayed = [...(this.#strip?.displayed ?? [])]
    return displayed.find(index => this.#items[index]!.contains(target as Node | null))
  }

  /** Makes the item nearest to a position the current one, and turns to it. */
  spinTo(position: number): void {
    const index = this.#nearest(position)
    if (index !== this.#current) {
      this.#markCurrent(index)
      this.#rememberCurrent()
    } else if (this.#strip?.position === index && this.#poppedOut === undefined) return
    this.#poppedOut = undefined
    this.#strip?.stop()
    this.#turn(SPIN_DURATION)
  }

  /** Shows an item at the side in full size; without one, all go back to their places. */
  popOut(index?: number): void {
    if (index === this.#poppedOut) return
    this.#poppedOut = index
    this.#turn(POP_OUT_DURATION)
  }

  /** Has the strip follow a finger, which is so many pixels right of or below where it went down. */
  drag(way: number): void {
    if (!this.#strip) return
    const position = this.#current + this.#strip.geometry.countItems(way)
    const isInLine = this.settings.displayItems === 'oneByOne'
    this.#poppedOut = undefined
    this.#strip.arrange(isInLine ? this.#nearest(position) : resist(position, this.count))
  }

  /** The item in the middle becomes the current one. */
  endDrag(): void {
    this.spinTo(this.#strip?.position ?? this.#current)
  }

  #nearest(position: number): number {
    return Math.max(0, Math.min(this.count - 1, Math.round(position)))
  }

  #markCurrent(index: number): void {
    if (index !== this.#current) setCurrent(this.#items[this.#current]!, false)
    setCurrent(this.#items[index]!, true)
    this.#current = index
    this.elements.rows.setAttribute('data-zovCurrentItemKey', keyOf(this.#items[index]!)!)
    this.#showText()
    showPosition(this.elements, index, this.count, this.settings.disabled)
  }

  #showText(): void {
    const text = contentOf(this.currentItem).getAttribute('data-zovText')!
    this.elements.text.textContent = text
    this.elements.text.title = text
  }

  /** The current item stays when the carousel is rendered again, and when the user comes back to the view. */
  #rememberCurrent(): void {
    setClientState(this.#id, { currentItemKey: keyOf(this.currentItem) })
  }

  #resize(): void {
    const { root, view, caption } = this.elements
    const { clientWidth: width, clientHeight: height } = view
    if (width === 0 || height === 0) return
    const captionHeight = this.isVertical ? caption.offsetHeight : 0
    const geometry = new Geometry(this.settings, { width, height, captionHeight, isRtl: this.isRtl })
    // The style sheet places the caption and the controls by the current item.
    const { left, top, size } = geometry.current
    for (const [name, length] of Object.entries({ left, top, size })) {
      root.style.setProperty(`--zov-carousel-${name}`, `${length}px`)
    }
    this.#strip ??= new Strip(this.#items, caption, geometry)
    this.#strip.geometry = geometry
    this.#poppedOut = undefined
    this.#strip.arrange(this.#current)
    this.#notifyContents()
  }

  #turn(duration: number): void {
    this.#strip?.turn(this.#current, duration, () => this.#notifyContents(), this.#poppedOut)
  }

  /** Charts and other contents that draw themselves do it again in their new size. */
  #notifyContents(): void {
    for (const index of this.#strip!.displayed) {
      const { children } = contentOf(this.#items[index]!)
      if (children.length !== 1) continue
      try {
        $(children[0]!).triggerHandler('resize')
      } catch (error) {
        severe(`Problem calling resize on a child of carouselItem id="${children[0]!.parentElement!.id}":`)
        severe(error)
        severe(children[0])
      }
    }
  }
}

function setCurrent(item: HTMLElement, isCurrent: boolean): void {
  item.classList.toggle('p_ZOVSelected', isCurrent)
  item.ariaHidden = String(!isCurrent)
  // What is being typed in it is handed over.
  if (!isCurrent && item.contains(document.activeElement)) (document.activeElement as HTMLElement).blur()
}

function contentOf(item: HTMLElement): HTMLElement {
  return item.firstElementChild as HTMLElement
}

function keyOf(item: HTMLElement): string | null {
  return item.getAttribute('data-zovRk')
}

/** A strip that is pulled away beyond its ends follows the finger at a third of its speed. */
function resist(position: number, count: number): number {
  const within = Math.max(-1, Math.min(count, position))
  return within + (position - within) / 3
}
