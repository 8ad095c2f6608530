import { KroText, KroTextArea } from '#toolkit'
import { type LabelRow, moveInto, type PlacedLabel, type TickLabel } from './label-row.ts'

/** More of them would take too much of the plot area. */
const MOST_LINES = 3

/** What is left of a name has to say at least as much. */
const LEAST_NAME = 'Name...'

/**
 * Each name keeps to the part of the axis that belongs to its group, which is so many pixels long: it is wrapped, or
 * cut. Where that would leave next to nothing, some names are left out, and the others have the room of several groups.
 */
export function placeNames(names: TickLabel[], groupLength: number, row: LabelRow): PlacedLabel[] {
  const { meter, isHorizontal, along, across, gap, isWish } = row
  const { w: leastWidth, h: lineHeight } = meter.measureText(LEAST_NAME)
  const sizes = names.map(({ text }) => meter.measureText(text))
  const lengthFor = (text: string, width: number) => (canBeCut(text) ? Math.min(width, leastWidth) : width)
  const least = isHorizontal
    ? names.reduce((most, { text }, i) => Math.max(most, lengthFor(text, sizes[i]!.w)), 0)
    : lineHeight
  const step = Math.min(Math.ceil((least + gap) / groupLength) || 1, names.length)
  const length = groupLength * step - gap
  // One above another, names of several lines need half a line between them, or they read as one.
  const fitting = Math.floor(
    isHorizontal ? across / lineHeight + 0.01 : Math.max(1, length / lineHeight - 0.5),
  )
  const lines = Math.min(Math.max(fitting, isWish ? 1 : 0), MOST_LINES)
  if (!lines) return []

  return names.flatMap(({ text, coord }, i) => {
    if (i % step) return []
    const [start, end] = isHorizontal
      ? [Math.max(coord - length / 2, along.start), Math.min(coord + length / 2, along.end)]
      : [0, across]
    const name = fitName(text, sizes[i]!, end - start, lines, meter)
    if (!name) return []
    const middle = isHorizontal ? moveInto({ start, end }, coord, name.size.w / 2) : coord
    return { ...name, tick: coord, coord: middle }
  })
}

/** Undefined where nothing can be told. */
function fitName(
  text: string,
  size: PlacedLabel['size'],
  width: number,
  lines: number,
  meter: LabelRow['meter'],
): Pick<PlacedLabel, 'lines' | 'size' | 'whole'> | undefined {
  if (size.w <= width) return { lines: [text], size }
  if (!canBeCut(text)) return undefined
  const wrapped = KroTextArea.wrapLines([text], { width, lines, cutsWords: true }, meter)
  const boxes = wrapped.lines.map(({ box }) => box)
  const texts = wrapped.lines.map(({ text }) => text)
  if (texts[0] === KroText.ELLIPSIS) return undefined
  return {
    lines: texts,
    size: { w: Math.max(...boxes.map(({ w }) => w)), h: boxes.reduce((height, { h }) => height + h, 0) },
    whole: wrapped.isCut ? text : undefined,
  }
}

/** A number that lacks its end is another one. */
function canBeCut(text: string): boolean {
  return /\p{L}/u.test(text)
}
