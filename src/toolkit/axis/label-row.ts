import type { TextMeter } from '#toolkit'

/** A range along the axis. */
export interface LabelExtent {
  start: number
  end: number
}

export interface TickLabel {
  text: string
  coord: number
}

export interface PlacedLabel {
  /** From top to bottom. */
  lines: string[]
  size: { w: number; h: number }
  /** The coordinate of its tick, and that of its own centre. */
  tick: number
  coord: number
  /** The whole text, if the lines show only a part of it. */
  whole?: string | undefined
}

/** The room for the labels of an axis. */
export interface LabelRoom {
  /** From the plot area outwards. */
  across: number
  /** The range that they must stay in. Without it, those at the ends may extend far beyond the axis. */
  along?: LabelExtent | undefined
  /** Whether the axis only asks how much room its labels need, which may then exceed the room that there is. */
  isWish?: boolean
}

const EVERYWHERE: LabelExtent = { start: Number.NEGATIVE_INFINITY, end: Number.POSITIVE_INFINITY }

/** Tolerance for rounding errors, since the room may be a sum of label sizes. */
const TRIFLE = 0.01

/** Measures and places the labels along an axis. */
export class LabelRow {
  readonly meter: TextMeter
  readonly isHorizontal: boolean
  readonly across: number
  readonly along: LabelExtent
  /** The smallest gap between two labels. Side by side, they are at least a letter apart, or they would read as one. */
  readonly gap: number
  readonly isWish: boolean

  constructor(meter: TextMeter, isHorizontal: boolean, room: LabelRoom, gap: number) {
    this.meter = meter
    this.isHorizontal = isHorizontal
    this.across = room.across
    this.along = room.along ?? EVERYWHERE
    this.isWish = room.isWish ?? false
    this.gap = isHorizontal ? Math.max(gap, meter.measureText('0').w) : gap
  }

  /**
   * Places a label of one line. If it would leave the room, it is moved to the edge. If it is too long, its start fits.
   */
  place({ text, coord }: TickLabel): PlacedLabel {
    const size = this.meter.measureText(text)
    return { lines: [text], size, tick: coord, coord: moveInto(this.along, coord, this._lengthOf(size) / 2) }
  }

  /** Whether a label has room close to its tick. Further away, it would seem to belong to another one. */
  hasPlace({ size, coord, tick }: PlacedLabel): boolean {
    const isWithin = (this.isHorizontal ? size.h : size.w) <= this.across + TRIFLE
    return isWithin && Math.abs(coord - tick) <= this._lengthOf(size) / 4
  }

  /** Whether the labels keep the gap if only every `step`th one is shown. They may run in either direction. */
  areApart(labels: PlacedLabel[], step = 1): boolean {
    return labels.slice(step).every((label, i) => {
      const former = labels[i]!
      const halves = (this._lengthOf(former.size) + this._lengthOf(label.size)) / 2
      return Math.abs(label.coord - former.coord) - halves > this.gap - TRIFLE
    })
  }

  /**
   * Returns as many labels as have room: all, or every second, every third and so on, counted from the index `kept`.
   */
  thin(labels: PlacedLabel[], kept = 0): PlacedLabel[] {
    let step = 1
    while (!this.areApart(labels, step)) step++
    return labels.filter((label, i) => (i - kept) % step === 0 && (this.isWish || this.hasPlace(label)))
  }

  _lengthOf({ w, h }: PlacedLabel['size']): number {
    return this.isHorizontal ? w : h
  }
}

/** Returns the point nearest to `middle` about which something of twice the length `half` stays in the range. */
export function moveInto({ start, end }: LabelExtent, middle: number, half: number): number {
  return Math.max(start + half, Math.min(middle, end - half))
}
