import { KroMath, type KroRectangle, KroText, KroTextArea, type TextMeter } from '#toolkit'
import type { SliceLabelText } from './label-text.ts'

/** The pie that labels must not touch, and the frame that they must stay in. */
export interface PieBody {
  center: { x: number; y: number }
  radiusX: number
  radiusY: number
  /** 0 for a flat pie. */
  depth: number
  /** How far the outermost slices are pulled out. */
  explode: number
  frame: Pick<KroRectangle, 'x' | 'y' | 'w' | 'h'>
}

/**
 * A label outside the pie while it is being placed. Both sides are laid out alike: distances are measured outwards from
 * the centre of the pie, and angles from 0 at the top to 180 at the bottom.
 */
export interface OutsideLabel {
  label: SliceLabelText
  /** The text that fits at the current position. */
  text: string
  angle: number
  /** The distance from the centre to the start of the label. */
  out: number
  /** Its upper edge. */
  y: number
  width: number
  height: number
  lineCount: number
  /** The maximum number of lines. Once placed, a label never gets more lines than before. */
  mostLines: number
  /** The position of the label if nothing is in its way. */
  optimalOut: number
  optimalY: number
  /** Whether the label has left that position. */
  isMoved: boolean
}

/** Moves the lines of a label closer together. */
export const LABEL_LEADING = -1.8

const MOST_LINES = 3
const SHORTEST_FEELER = 9
const FEELER_GAP = 2
const LEAST_GAP = 3
/** A feeler is as long as these fractions of the line height and of the distance that slices are pulled out. */
const [LINE_SHARE, EXPLODE_SHARE] = [0.75, 0.6]
const HORIZONTAL = 90
const ROUNDING_TOLERANCE = 0.0001

/** The room for labels on one side of a pie. */
export class LabelSpace {
  readonly pie: PieBody
  readonly isLeft: boolean
  readonly meter: TextMeter
  readonly top: number
  readonly bottom: number
  /** The distance from the centre to the outer end of the room. */
  readonly end: number
  readonly centerY: number
  /** The radii of the ellipse on which labels are placed. */
  readonly radiusX: number
  readonly radiusY: number

  constructor(pie: PieBody, isLeft: boolean, meter: TextMeter) {
    this.pie = pie
    this.isLeft = isLeft
    this.meter = meter
    const { center, frame, radiusX, radiusY, explode } = pie
    const lineHeight = meter.measureText('M').h
    const feeler = Math.max(SHORTEST_FEELER, LINE_SHARE * lineHeight + EXPLODE_SHARE * explode)
    this.top = frame.y
    this.bottom = frame.y + frame.h
    this.end = isLeft ? center.x - frame.x : frame.x + frame.w - center.x
    this.centerY = center.y
    this.radiusX = radiusX + feeler
    this.radiusY = radiusY + feeler
  }

  /** Creates a label at its best position, or as close to it as the frame allows. */
  createLabel(label: SliceLabelText, angle: number): OutsideLabel {
    const point = pointAt(angle, this.radiusX, this.radiusY)
    const out = point.out
    const size = { text: label.whole, width: 0, height: 0, lineCount: 0, mostLines: MOST_LINES }
    const placed = { label, angle, out, y: 0, ...size }
    this.wrap(placed)
    const { height } = placed
    const pointY = this.centerY + point.down + this.getDrop(angle)
    let y = pointY
    if (Math.abs(angle - HORIZONTAL) < ROUNDING_TOLERANCE) y -= height / 2 + 2
    else if (this.standsOnPoint(angle)) y -= height
    placed.y = Math.min(Math.max(y, this.top), this.bottom - height)
    placed.mostLines = placed.lineCount
    return { ...placed, optimalOut: out, optimalY: placed.y, isMoved: placed.y !== y }
  }

  /** Wraps the text again for the room at the current position. Words may be cut there, but a number never is. */
  wrap(label: Omit<OutsideLabel, 'optimalOut' | 'optimalY' | 'isMoved'>): void {
    const { whole, words } = label.label
    const width = this.end - label.out
    const wrapAt = (text: string, most: number) => {
      const limits = { width, lines: most }
      const { lines, isCut } = KroTextArea.wrapLines(text.split(KroTextArea.NEW_LINE), limits, this.meter)
      const tooWide = lines.findIndex(({ box }) => box.w > width)
      return { text, lines, tooWide, fits: !isCut && tooWide < 0 }
    }
    let wrapped = wrapAt(whole, label.mostLines)
    for (const text of wrapped.fits ? [] : [...label.label.shorten(), words]) {
      wrapped = wrapAt(text, label.mostLines)
      if (wrapped.fits) break
    }
    // A word that is too long is cut and ends the text.
    if (wrapped.tooWide >= 0) wrapped = wrapAt(words, wrapped.tooWide + 1)
    const { text, lines } = wrapped
    label.text = text
    label.lineCount = lines.length
    // A single letter with an ellipsis says nothing, so such a label gets no place.
    const isEmpty = !text || ['', text[0]].some(rest => lines[0]!.text === rest + KroText.ELLIPSIS)
    label.width = isEmpty ? Number.POSITIVE_INFINITY : Math.max(...lines.map(({ box }) => box.w))
    label.height = lines.reduce((height, { box }) => height + box.h + LABEL_LEADING, -LABEL_LEADING)
  }

  /** Whether a label is above the point that its feeler leads to, rather than below it. */
  standsOnPoint(angle: number): boolean {
    return angle <= HORIZONTAL || this._isBesideCrust(angle)
  }

  /** Returns how much lower than on a flat pie a label is because of the depth of a solid one. */
  getDrop(angle: number): number {
    if (angle <= HORIZONTAL) return 0
    return angle <= HORIZONTAL + 4 ? this.pie.depth / 2 : this.pie.depth
  }

  /** Returns the end of the feeler at the edge of the pie. */
  getFeelerStart({ angle }: OutsideLabel): { out: number; y: number } {
    const { out, down } = pointAt(angle, this.pie.radiusX, this.pie.radiusY)
    const raise = this._isBesideCrust(angle) ? this.pie.depth / 2 : 0
    return { out, y: this.centerY + down + this.getDrop(angle) - raise }
  }

  /** Returns the end of the feeler at the label: next to its middle, or at the edge that faces the pie. */
  getFeelerEnd({ angle, out, y, height }: OutsideLabel): { out: number; y: number } {
    if (Math.abs(angle - HORIZONTAL) < 20) return { out: out - FEELER_GAP, y: y + height / 2 }
    return { out, y: angle < HORIZONTAL ? y + height : y }
  }

  /** Returns how close to the centre the label may be, at its current height, without touching the pie. */
  getLeastOut({ y, height }: OutsideLabel): number {
    const { depth, explode, radiusX, radiusY } = this.pie
    const gap = explode + LEAST_GAP
    const distance = Math.max(0, y - (this.centerY + depth), this.centerY - (y + height))
    const share = distance / (radiusY + gap)
    return share < 1 ? (radiusX + gap) * Math.sqrt(1 - share ** 2) : 0
  }

  /** Whether the angle is just below the middle, where a solid pie shows its crust. */
  _isBesideCrust(angle: number): boolean {
    return this.pie.depth > 0 && angle > HORIZONTAL && angle <= HORIZONTAL + 9
  }
}

/** Returns the point of an ellipse at an angle, relative to its centre. */
function pointAt(angle: number, radiusX: number, radiusY: number): { out: number; down: number } {
  const radians = KroMath.degreesToRads(angle)
  return { out: radiusX * Math.sin(radians), down: -radiusY * Math.cos(radians) }
}
