import type { CarouselSettings } from './settings.ts'

/** The square that an item takes up in the view, in pixels. */
export interface Place {
  left: number
  top: number
  size: number
  /** The opacity of the overlay that fades the item, from 0 to 1. */
  shade: number
}

/** The space that is available in the view. */
export interface Room {
  width: number
  height: number
  /** The height of the caption below the current item of a vertical carousel. */
  captionHeight: number
  isRtl: boolean
}

/** The layout of the items at a certain distance from the current one. */
interface Step {
  shift: number
  size: number
  shade: number
}

const PADDING = 10
const SMALLEST_CURRENT_ITEM = 30
/** Smaller items are not shown. */
const SMALLEST_ITEM = 6

/** The fraction of the free space along the strip that lies before the current item. */
const ALONG = { start: 0.2, center: 0.5, end: 0.8, top: 0.2, middle: 0.5, bottom: 0.8 }

/**
 * Calculates the places of the items. The offset of an item is its distance from the middle of the strip, counted in
 * items: 0 for the current one, negative for those before it, and a fraction while the strip is dragged.
 */
export class Geometry {
  /** The place of the current item. */
  readonly current: Place
  readonly #settings: CarouselSettings
  readonly #room: Room
  readonly #steps: Step[]

  constructor(settings: CarouselSettings, room: Room) {
    this.#settings = settings
    this.#room = room
    this.#steps = [{ shift: 0, size: findCurrentSize(settings, room), shade: 0 }]
    this.current = this.#locate(0, this.#steps[0]!)
  }

  /** Returns by how many items the strip turns forwards when it is dragged by some pixels to the right or downwards. */
  countItems(way: number): number {
    const { displayItems, orientation, auxiliaryOffset } = this.#settings
    if (displayItems === 'oneByOne') return -way / this.current.size
    const isMirrored = this.#room.isRtl && orientation === 'horizontal'
    return (isMirrored ? way : -way) / (this.current.size * (auxiliaryOffset || 1))
  }

  placeAt(offset: number): Place {
    if (this.#settings.displayItems === 'oneByOne') return this.#placeInLine(offset)
    const distance = Math.abs(offset)
    const [near, far] = [this.#stepAt(Math.floor(distance)), this.#stepAt(Math.ceil(distance))]
    const between = (name: keyof Step) => near[name] + (far[name] - near[name]) * (distance % 1)
    return this.#locate(offset, { shift: between('shift'), size: between('size'), shade: between('shade') })
  }

  /** Returns the place of the same item in full size, with its centre unchanged. */
  popOutAt(offset: number): Place {
    const { left, top, size } = this.placeAt(offset)
    const lead = (this.current.size - size) / 2
    return this.#settings.orientation === 'vertical'
      ? { ...this.current, top: top - lead }
      : { ...this.current, left: left - lead }
  }

  /** Returns the places of all items that are visible at a position of the strip, by index. */
  findVisible(position: number, count: number): Map<number, Place> {
    const places = new Map<number, Place>()
    if (count === 0) return places
    const middle = Math.max(0, Math.min(count - 1, Math.round(position)))
    places.set(middle, this.placeAt(middle - position))
    for (const direction of [-1, 1]) {
      for (let index = middle + direction; index >= 0 && index < count; index += direction) {
        const place = this.placeAt(index - position)
        if (!this.#isVisible(place)) break
        places.set(index, place)
      }
    }
    return places
  }

  #isVisible({ left, top, size }: Place): boolean {
    const isInLine = this.#settings.displayItems === 'oneByOne'
    const { width, height } = isInLine ? { width: this.current.size, height: this.current.size } : this.#room
    return size >= SMALLEST_ITEM && left < width && top < height && left + size > 0 && top + size > 0
  }

  /** Returns the layout at a distance from the current item. All invisible items have the same one. */
  #stepAt(distance: number): Step {
    const { auxiliaryOffset, auxiliaryScale } = this.#settings
    const reach = Math.max(this.#room.width, this.#room.height)
    let last = this.#steps.at(-1)!
    while (this.#steps.length <= distance && last.size >= SMALLEST_ITEM && Math.abs(last.shift) <= reach) {
      last = {
        shift: last.shift + last.size * auxiliaryOffset,
        size: Math.round(last.size * auxiliaryScale),
        shade: 1 - (1 - last.shade) * auxiliaryScale,
      }
      this.#steps.push(last)
    }
    return this.#steps[distance] ?? last
  }

  #locate(offset: number, { shift: distance, size, shade }: Step): Place {
    const { orientation, halign, valign } = this.#settings
    const { width, height, captionHeight, isRtl } = this.#room
    const shift = distance * Math.sign(offset)
    if (orientation === 'vertical') {
      const free = height - captionHeight - size
      // The items below make room for the caption.
      const caption = captionHeight * Math.max(0, Math.min(1, offset)) * (valign === 'bottom' ? 0.25 : 1)
      return {
        left: Math.round(this.#alignAcross(width, size, isRtl ? MIRRORED[halign] : halign)),
        top: Math.round(free * ALONG[valign] + shift + caption),
        size,
        shade,
      }
    }
    const before = (width - size) * ALONG[halign] + shift
    return {
      left: Math.round(isRtl ? width - size - before : before),
      top: Math.round(this.#alignAcross(height, size, valign)),
      size,
      shade,
    }
  }

  /** Aligns smaller items with an edge or with the middle of the current one. */
  #alignAcross(length: number, size: number, align: keyof typeof ALONG): number {
    const margin = (length - this.#steps[0]!.size) / 2
    if (align === 'start' || align === 'top') return margin
    if (align === 'end' || align === 'bottom') return length - size - margin
    return (length - size) / 2
  }

  /** Returns the place of an item if only one is shown at a time. The others are outside the view. */
  #placeInLine(offset: number): Place {
    const { size } = this.current
    const shift = Math.sign(offset) * size
    const isVertical = this.#settings.orientation === 'vertical'
    return { left: isVertical ? 0 : shift, top: isVertical ? shift : 0, size, shade: 0 }
  }
}

const MIRRORED = { start: 'end', center: 'center', end: 'start' } as const

/** Returns the size of the current item. It fills the view except for a margin, which is wider towards neighbours. */
function findCurrentSize({ orientation }: CarouselSettings, { width, height, captionHeight }: Room): number {
  const [along, across] = orientation === 'vertical' ? [height - captionHeight, width] : [width, height]
  const room = along < across ? Math.max(0, along - 2 * PADDING) : across
  return Math.max(SMALLEST_CURRENT_ITEM, Math.round(room - 2 * PADDING))
}
