import $ from 'jquery'
import { isValueTrue, type ZovNode } from '#page'
import { TEXT_CHANGE } from './carousel-item.ts'
import { findKept, findRequest, keepCurrentItem } from './current-item.ts'
import type { CarouselElements } from './elements.ts'
import { Geometry } from './geometry.ts'
import type { CarouselSettings } from './settings.ts'
import { showDisabled, showPosition } from './spin-controls.ts'
import { Strip } from './strip.ts'
import { severe } from './support/logger.ts'

const SPIN_DURATION = 500
const POP_OUT_DURATION = 200

/** Manages the current item, and turns the strip when another one becomes current. */
export class ZovNylCarouselPeer {
  readonly settings: CarouselSettings
  readonly elements: CarouselElements
  readonly isRtl = document.documentElement.dir === 'rtl'
  readonly #node: ZovNode
  /** The wrapped items, one for each row. */
  #items: readonly HTMLElement[] = []
  #current = 0
  #poppedOut: HTMLElement | undefined
  /** Undefined until the carousel has a size. */
  #strip: Strip | undefined

  constructor(node: ZovNode, settings: CarouselSettings, elements: CarouselElements) {
    this.#node = node
    this.settings = settings
    this.elements = elements
    elements.view.addEventListener(TEXT_CHANGE, () => this.#showText())
    // Whoever fills in an item stays there, even if one arrives that the page has requested before.
    elements.view.addEventListener('input', () => this.#showCurrent())
    // Also called when a hidden carousel is shown.
    new ResizeObserver(() => this.#resize()).observe(elements.view)
  }

  /**
   * Replaces the items. The current one stays current, even if it has moved, unless the page requests another one. If it
   * was removed, the item that replaces it becomes current, or else its neighbour.
   */
  setItems(items: readonly HTMLElement[]): void {
    const shown = this.currentItem
    const find = (key: string | undefined) => items.find(item => keyOf(item) === key)
    const wantedKey = findRequest(this.#node)
    const wanted = find(wantedKey)
    // When a list is loaded again, it is empty for a while. The user then continues at the same item.
    const next = wanted ?? (shown ? this.#findNext(items) : (find(findKept(this.#node)) ?? items[0]))
    const isSame =
      shown === next &&
      items.length === this.#items.length &&
      items.every((item, at) => item === this.#items[at])
    const position = this.#strip?.position ?? 0
    // How far the user is currently dragging the strip, in items.
    const way = shown === next && !this.isDisabled ? position - this.#current : 0
    this.#items = items
    this.#current = next ? items.indexOf(next) : 0
    if (shown !== next) {
      if (shown) setCurrent(shown, false)
      if (next) setCurrent(next, true)
    }
    this.#showCurrent(wantedKey !== undefined && !wanted)
    if (!this.#strip || (isSame && this.#current + way === position)) return
    this.#poppedOut = undefined
    this.#strip.setItems(items, this.#current + way)
    this.#notifyContents()
  }

  /** Returns the current item if it remains, or a new one with its key, or else the remaining one nearest to it. */
  #findNext(items: readonly HTMLElement[]): HTMLElement | undefined {
    const there = new Set(items)
    const [before, after] = [this.#items.slice(0, this.#current), this.#items.slice(this.#current)]
    const nearest = [...after, ...before.reverse()].find(item => there.has(item))
    // If nothing remains, the page shows another list.
    if (!nearest) return items[0]
    const [current] = after
    if (!current || nearest === current) return nearest
    // In a plain list, a record with other contents counts as a new one. Its key is its place, so it is the same.
    return items.find(item => keyOf(item) === keyOf(current) && !this.#items.includes(item)) ?? nearest
  }

  /** Whether the user cannot turn the strip. */
  get isDisabled(): boolean {
    return this.count === 0 || isValueTrue(this.#node.getAttribute('disabled'))
  }

  get count(): number {
    return this.#items.length
  }

  get current(): number {
    return this.#current
  }

  /** Undefined if there are no rows. */
  get currentItem(): HTMLElement | undefined {
    return this.#items[this.#current]
  }

  get isVertical(): boolean {
    return this.settings.orientation === 'vertical'
  }

  /** Returns the displayed item that contains an element. */
  findItem(target: EventTarget | null): HTMLElement | undefined {
    const displayed = Array.from(this.#strip?.displayed ?? [], index => this.#items[index]!)
    return displayed.find(item => item.contains(target as Node | null))
  }

  spinToItem(item: HTMLElement): void {
    this.spinTo(this.#items.indexOf(item))
  }

  /** Makes the item nearest to a position the current one, and turns to it. */
  spinTo(position: number): void {
    // A held button still repeats after the carousel was removed from the page.
    if (this.isDisabled || !this.elements.root.isConnected) return
    const index = this.#nearest(position)
    if (index !== this.#current) {
      setCurrent(this.currentItem!, false)
      this.#current = index
      setCurrent(this.currentItem!, true)
      this.#showCurrent()
    } else if (this.#strip?.position === index && this.#poppedOut === undefined) return
    this.#poppedOut = undefined
    this.#strip?.stop()
    this.#turn(SPIN_DURATION)
  }

  /** Shows an item at the side in full size. Without an item, all of them return to their places. */
  popOut(item?: HTMLElement): void {
    if (item === this.#poppedOut || this.isDisabled) return
    this.#poppedOut = item
    this.#turn(POP_OUT_DURATION)
  }

  /** Makes the strip follow a finger, which is `way` pixels to the right of or below where it went down. */
  drag(way: number): void {
    if (!this.#strip || this.isDisabled) return
    const position = this.#current + this.#strip.geometry.countItems(way)
    const isInLine = this.settings.displayItems === 'oneByOne'
    this.#poppedOut = undefined
    this.#strip.arrange(isInLine ? this.#nearest(position) : resist(position, this.count))
  }

  /** Makes the item in the middle the current one. */
  endDrag(): void {
    this.spinTo(this.#strip?.position ?? this.#current)
  }

  #nearest(position: number): number {
    return Math.max(0, Math.min(this.count - 1, Math.round(position)))
  }

  #showCurrent(isOtherAwaited = false): void {
    const { elements, count, isDisabled } = this
    showDisabled(elements, isDisabled)
    showPosition(elements, this.#current, count, isDisabled)
    const key = this.currentItem && keyOf(this.currentItem)!
    elements.rows.setAttribute('data-zovCurrentItemKey', key ?? '0')
    if (!key) return
    this.#showText()
    keepCurrentItem(this.#node, key, isOtherAwaited)
  }

  #showText(): void {
    const text = contentOf(this.currentItem!).getAttribute('data-zovText')!
    this.elements.text.textContent = text
    this.elements.text.title = text
  }

  #resize(): void {
    const { root, view, caption } = this.elements
    const { clientWidth: width, clientHeight: height } = view
    if (width === 0 || height === 0) return
    const captionHeight = this.isVertical ? caption.offsetHeight : 0
    const geometry = new Geometry(this.settings, { width, height, captionHeight, isRtl: this.isRtl })
    // The style sheet aligns the caption and the controls with the current item.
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
    const poppedOut = this.#poppedOut && this.#items.indexOf(this.#poppedOut)
    this.#strip?.turn(this.#current, duration, () => this.#notifyContents(), poppedOut)
  }

  /** Lets charts and other contents that draw themselves adapt to their new size. */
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
  // Leaving the field sends what the user has typed.
  if (!isCurrent && item.contains(document.activeElement)) (document.activeElement as HTMLElement).blur()
  contentOf(item).inert = !isCurrent
}

function contentOf(item: HTMLElement): HTMLElement {
  return item.firstElementChild as HTMLElement
}

function keyOf(item: HTMLElement): string | null {
  return item.getAttribute('data-zovRk')
}

/** Slows down a strip that is dragged by more than one item beyond its ends to a third of the finger's speed. */
function resist(position: number, count: number): number {
  const within = Math.max(-1, Math.min(count, position))
  return within + (position - within) / 3
}
