import type { TextMeter } from '#toolkit'
import { partLabels } from './label-collisions.ts'
import { LabelSpace, type OutsideLabel, type PieBody } from './label-space.ts'
import type { SliceLabelText } from './label-text.ts'

export interface SliceText {
  label: SliceLabelText
  /** The middle of the slice, in degrees anticlockwise from the right. */
  angle: number
}

/** A label outside the pie. On the right side it starts at `x`, on the left side it ends there. */
export interface PlacedLabel {
  text: string
  isLeft: boolean
  x: number
  y: number
  /** The room for the label, and the number of lines that it takes up. */
  width: number
  lineCount: number
  /** The line from the edge of the pie to the label. */
  feeler: [start: Point, end: Point]
}

interface Point {
  x: number
  y: number
}

/** Keeps the labels of both sides apart where they meet above and below the pie. */
const CENTER_GAP = 2

/** Returns the position of each label, or undefined if there is no room for it. */
export function placeOutsideLabels(
  pie: PieBody,
  slices: readonly SliceText[],
  meter: TextMeter,
): (PlacedLabel | undefined)[] {
  const placed: (PlacedLabel | undefined)[] = slices.map(() => undefined)
  for (const isLeft of [true, false]) {
    const space = new LabelSpace(pie, isLeft, meter)
    const indexOf = new Map<OutsideLabel, number>()
    for (const [index, { label, angle }] of slices.entries()) {
      const turned = (angle + 360) % 360
      if ((turned >= 90 && turned < 270) !== isLeft) continue
      const fromNoon = Math.abs(turned - 90)
      indexOf.set(space.createLabel(label, Math.min(fromNoon, 360 - fromNoon)), index)
    }
    const column = [...indexOf.keys()].sort((a, b) => a.angle - b.angle)
    partLabels(space, column)
    for (const label of settle(space, column)) placed[indexOf.get(label)!] = finish(space, label)
  }
  return placed
}

/**
 * Labels that have been wrapped again may be higher than before, or touch the pie. Moves them until each has its place,
 * and leaves out those that do not fit.
 */
function settle(space: LabelSpace, column: readonly OutsideLabel[]): OutsideLabel[] {
  const height = column.reduce((sum, label) => sum + label.height, 0)
  const isIn = (label: OutsideLabel) => label.y >= space.top && label.y + label.height <= space.bottom
  const labels = height > space.bottom - space.top ? column.filter(isIn) : column
  let edge = space.top
  for (const label of labels) {
    label.y = Math.max(label.y, edge)
    edge = label.y + label.height
  }
  edge = space.bottom
  for (const label of labels.toReversed()) edge = label.y = Math.min(label.y, edge - label.height)

  for (const label of labels) {
    const least = Math.max(CENTER_GAP, space.getLeastOut(label))
    if (label.out >= least) continue
    label.out = least
    label.mostLines = label.lineCount
    space.wrap(label)
  }
  return labels.filter(label => label.y >= space.top && label.out + label.width <= space.end)
}

function finish(space: LabelSpace, label: OutsideLabel): PlacedLabel {
  const { x } = space.pie.center
  const toPoint = ({ out, y }: { out: number; y: number }) => ({ x: space.isLeft ? x - out : x + out, y })
  return {
    text: label.text,
    isLeft: space.isLeft,
    ...toPoint(label),
    width: space.end - label.out,
    lineCount: label.lineCount,
    feeler: [toPoint(space.getFeelerStart(label)), toPoint(space.getFeelerEnd(label))],
  }
}
