import type { TextMeter } from '#toolkit'

/** What a label takes of its axis. */
export interface LabelExtent {
  start: number
  end: number
}

export interface TickLabel {
  text: string
  coord: number
}

export interface PlacedLabel {
  /** One under another. */
  lines: string[]
  size: { w: number; h: number }
  /** The place on the axis that it tells of, and where its middle stands. */
  tick: number
  coord: number
  /** The whole text, where the lines lack a part of it. */
  whole?: string | undefined
}

/** What there is for the labels of an axis. */
export interface LabelRoom {
  /** From the plot area outwards. */
  across: number
  /** Where they have to stay along the axis. Without it those at its ends may reach far beyond. */
  along?: LabelExtent | undefined
  /** The axis asks what the labels need. What cannot be made to fit needs more than there is. */
  isWish?: boolean
}

const EVERYWHERE: LabelExtent = { start: Number.NEGATIVE_INFINITY, end: Number.POSITIVE_INFINITY }

/** Sums of sizes may miss the room that was made for them. */
const TRIFLE = 0.01

/** The labels along an axis, in a font. */
export class LabelRow {
  readonly meter: TextMeter
  readonly isHorizontal: boolean
  readonly across: number
  readonly along: LabelExtent
  /** What lies at least between two labels: side by side a letter, or they would read as one. */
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

  /** A label of one line. One that would leave the room stands at its edge, with its start inside in any case. */
  place({ text, coord }: TickLabel): PlacedLabel {
    const size = this.meter.measureText(text)
    return { lines: [text], size, tick: coord, coord: moveInto(this.along, coord, this._lengthOf(size) / 2) }
  }

  /** Whether a label has room where it tells of its place. From further away it seems to tell of another one. */
  hasPlace({ size, coord, tick }: PlacedLabel): boolean {
    const isWithin = (this.isHorizontal ? size.h : size.w) <= this.across + TRIFLE
    return isWithin && Math.abs(coord - tick) <= this._lengthOf(size) / 4
  }

  /** Whether all neighbours keep the gap, when only one of so many labels is there. They may run in either direction. */
  areApart(labels: PlacedLabel[], step = 1): boolean {
    return labels.slice(step).every((label, i) => {
      const former = labels[i]!
      const halves = (this._lengthOf(former.size) + this._lengthOf(label.size)) / 2
      return Math.abs(label.coord - former.coord) - halves > this.gap - TRIFLE
    })
  }

  /** As many labels as have room: each second, or each third, and so on. The one that has to stay does. */
  thin(labels: PlacedLabel[], kept = 0): PlacedLabel[] {
    let step = 1
    while (!this.areApart(labels, step)) step++
    return labels.filter((label, i) => (i - kept) % step === 0 && (this.isWish || this.hasPlace(label)))
  }

  _lengthOf({ w, h }: PlacedLabel['size']): number {
    return this.isHorizontal ? w : h
  }
}

/** The middle of what is twice so long, as near as can be. */
export function moveInto({ start, end }: LabelExtent, middle: number, half: number): number {
  return Math.max(start + half, Math.min(middle, end - half))
}
