import { KroText, KroTextArea } from '#toolkit'
import { type LabelRow, moveInto, type PlacedLabel, type TickLabel } from './label-row.ts'

/** More lines would take too much room from the plot area. */
const MOST_LINES = 3

/**
 * Fits each name into the length of its group, in pixels, by wrapping or cutting it. If that would leave next to
 * nothing, some names are omitted and the others get the room of several groups.
 */
export function placeNames(names: TickLabel[], groupLength: number, row: LabelRow): PlacedLabel[] {
  return row.isHorizontal ? placeInRow(names, groupLength, row) : placeInColumn(names, groupLength, row)
}

function placeInRow(names: TickLabel[], groupWidth: number, row: LabelRow): PlacedLabel[] {
  const { meter, along, across, gap, isWish } = row
  const least = meter.measureText(KroText.LEAST_NAME)
  const sizes = names.map(({ text }) => meter.measureText(text))
  const needed = names.reduce((most, { text }, i) => {
    const width = sizes[i]!.w
    return Math.max(most, canBeCut(text) ? Math.min(width, least.w) : width)
  }, 0)
  const step = stepFor(needed + gap, groupWidth, names)
  const half = (groupWidth * step - gap) / 2
  const lines = linesWithin(isWish ? Math.max(across, least.h) : across, least.h)
  if (!lines) return []
  return names.flatMap(({ text, coord }, i) => {
    if (i % step) return []
    const own = { start: Math.max(coord - half, along.start), end: Math.min(coord + half, along.end) }
    const name = fitName(text, sizes[i]!, own.end - own.start, lines, meter)
    return name ? { ...name, tick: coord, coord: moveInto(own, coord, name.size.w / 2) } : []
  })
}

function placeInColumn(names: TickLabel[], groupHeight: number, row: LabelRow): PlacedLabel[] {
  const { meter, across, gap } = row
  const { h: lineHeight } = meter.measureText(KroText.LEAST_NAME)
  const step = stepFor(lineHeight + gap, groupHeight, names)
  // Names of several lines are kept half a line apart, or they would read as one.
  const lines = linesWithin(groupHeight * step - lineHeight / 2, lineHeight) || 1
  return names.flatMap(({ text, coord }, i) => {
    const name = i % step ? undefined : fitName(text, meter.measureText(text), across, lines, meter)
    return name ? { ...name, tick: coord, coord } : []
  })
}

/** Returns how many groups are needed to make room for one name. */
function stepFor(needed: number, groupLength: number, names: TickLabel[]): number {
  return Math.min(Math.ceil(needed / groupLength) || 1, names.length)
}

/**
 * Returns how many lines fit into the height. Tolerates rounding errors, since the height may be a sum of line heights.
 */
function linesWithin(height: number, lineHeight: number): number {
  return Math.min(Math.floor(height / lineHeight + 0.01), MOST_LINES)
}

/** Returns undefined if nothing of the name could be read. */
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

/** Numbers cannot be cut, since without its last digits a number is a different one. */
function canBeCut(text: string): boolean {
  return /\p{L}/u.test(text)
}
