import { KroText } from '#toolkit'
import {
  KroLegendDefaults,
  type LegendData,
  type LegendItem,
  type LegendLayoutOptions,
  type LegendOptions,
  type LegendSection,
} from './options.ts'

interface Size {
  w: number
  h: number
}

/** Measures texts in the styles of a legend. */
export interface LegendMeter {
  title(text: string): Size
  sectionTitle(text: string): Size
  item(text: string): Size
}

/** The positions and sizes of the parts of a legend, without its outer gaps. */
export interface LegendLayout extends Arrangement {
  /** Includes the gap below the title, like every title height here. */
  titleHeight: number
  /** Whether all items are shown, each with its full name or with enough of it to be recognized. */
  isLegible: boolean
  measures: Measures
}

interface Arrangement {
  width: number
  height: number
  sections: SectionPlace[]
}

export interface SectionPlace extends Grid {
  section: LegendSection
  items: LegendItem[]
  x: number
  y: number
  width: number
}

/** The items fill the first column from top to bottom, then the next one. */
interface Grid {
  titleHeight: number
  rows: number
  /** All equal or, if the items fit in a single row, as wide as each item. Empty if there is no room for the items. */
  columnWidths: number[]
  itemsHeight: number
  /** The visible part of `itemsHeight`. If it is less than all of it, the items scroll. */
  viewHeight: number
  isLegible: boolean
}

/** Sizes in pixels, with the gaps scaled. */
export interface Measures extends LegendLayoutOptions {
  rowHeight: number
  /** The minimum width of a cut name that can still be recognized. */
  leastName: number
}

/** A section with the sizes that it would like to have. */
interface Part {
  section: LegendSection
  items: LegendItem[]
  /** Whether the section is only a title above the sections nested in it. */
  isHeading: boolean
  headings: Part[]
  titleWidth: number
  titleHeight: number
  itemWidths: number[]
}

/** The height that the buttons of a scrolling section take up. */
const BUTTONS_HEIGHT = 32

/** Lays out a legend in no more of the space than it needs. Titles are dropped if they leave no room for any item. */
export function layOutLegend(
  data: LegendData,
  options: LegendOptions,
  space: Size,
  meter: LegendMeter,
): LegendLayout {
  const measures = measuresOf(options, meter)
  const title = sizeOfTitle(data.title, meter.title, measures)
  const titleHeight = fitTitle(title.h, space.h, measures)
  const titleWidth = titleHeight && Math.min(title.w, space.w)
  const parts = partsOf(data.sections, meter, measures)
  const rest = { w: space.w, h: space.h - titleHeight }
  const { width, height, sections } =
    options.orientation === 'vertical'
      ? arrangeInColumn(parts, rest, titleWidth, options.scrolling === 'asNeeded', measures)
      : arrangeInRow(parts, rest, measures)
  const hasItems = parts.some(({ items }) => items.length)
  if (titleHeight && hasItems && !sections.some(({ rows }) => rows)) {
    return layOutLegend({ sections: data.sections }, options, space, meter)
  }
  return {
    width: Math.max(width, titleWidth),
    height: height + titleHeight,
    titleHeight,
    isLegible: sections.every(({ isLegible }) => isLegible),
    measures,
    sections: sections.map(place => ({ ...place, y: place.y + titleHeight })),
  }
}

export interface ItemPlace {
  markerX: number
  /** Where the text starts: its left edge, or its right edge in right-to-left pages. */
  textX: number
  textWidth: number
  y: number
}

export function placeItem(
  place: SectionPlace,
  index: number,
  { markerSize, markerGap, rowHeight, rowGap, columnGap }: Measures,
  isR2L: boolean,
): ItemPlace {
  const column = Math.floor(index / place.rows)
  const offset = sum(place.columnWidths.slice(0, column)) + column * columnGap
  const textWidth = place.columnWidths[column]! - markerSize - markerGap
  const y = place.y + place.titleHeight + (index % place.rows) * (rowHeight + rowGap)
  if (!isR2L) {
    const markerX = place.x + offset
    return { markerX, textX: markerX + markerSize + markerGap, textWidth, y }
  }
  const markerX = place.x + place.width - offset - markerSize
  return { markerX, textX: markerX - markerGap, textWidth, y }
}

function measuresOf(options: LegendOptions, meter: LegendMeter): Measures {
  const { layout } = options
  const gap = (size: number) => KroLegendDefaults.getGapSize(options, size)
  return {
    ...layout,
    titleGap: gap(layout.titleGap),
    markerGap: gap(layout.markerGap),
    rowGap: gap(layout.rowGap),
    columnGap: gap(layout.columnGap),
    sectionGap: gap(layout.sectionGap),
    rowHeight: Math.ceil(Math.max(meter.item(KroText.LEAST_NAME).h, layout.markerSize)),
    leastName: meter.item(KroText.LEAST_NAME).w,
  }
}

function sizeOfTitle(
  text: string | null | undefined,
  measure: (text: string) => Size,
  { titleGap }: Measures,
): Size {
  if (!text) return { w: 0, h: 0 }
  const { w, h } = measure(text)
  return { w: Math.ceil(w), h: h + titleGap }
}

/** Returns the height of the title, or 0 if it does not fit and is left out. */
function fitTitle(titleHeight: number, room: number, { titleGap }: Measures): number {
  return titleHeight - titleGap <= room ? titleHeight : 0
}

/** Returns all sections in drawing order: each is followed by those nested in it. */
function partsOf(
  sections: LegendData['sections'],
  meter: LegendMeter,
  measures: Measures,
  headings: Part[] = [],
): Part[] {
  return (sections ?? []).flatMap(section => {
    if (!section) return []
    const items = section.items ?? []
    const title = sizeOfTitle(section.title, meter.sectionTitle, measures)
    const part = {
      section,
      items,
      isHeading: !section.items && !!section.sections?.some(nested => nested),
      headings,
      titleWidth: title.w,
      titleHeight: title.h,
      itemWidths: items.map(({ text }) =>
        Math.ceil(measures.markerSize + measures.markerGap + (text ? meter.item(text).w : 0)),
      ),
    }
    return [
      part,
      ...partsOf(section.sections, meter, measures, part.isHeading ? [...headings, part] : headings),
    ]
  })
}

/**
 * Stacks the sections of a vertical legend. Items that do not fit in their share of the height use more columns, or
 * scroll.
 */
function arrangeInColumn(
  parts: Part[],
  space: Size,
  titleWidth: number,
  canScroll: boolean,
  measures: Measures,
): Arrangement {
  const gaps = parts.map(({ isHeading }, i) =>
    isHeading || i === parts.length - 1 ? 0 : measures.sectionGap,
  )
  const room = space.h - sum(gaps)
  const arrange = (part: Part, h: number) => arrangeItems(part, { w: space.w, h }, 1, canScroll, measures)
  const needs = parts.map(part => heightOf(arrange(part, room)))
  const grids = fairShares(room, needs).map((share, i) => arrange(parts[i]!, share))
  const widths = parts.map((part, i) => (part.isHeading ? space.w : widthOf(part, grids[i]!, measures)))
  const width = Math.min(Math.max(titleWidth, ...widths), space.w)
  let y = 0
  const sections = parts.map((part, i) => {
    const place = placeSection(part, grids[i]!, { x: 0, y, width })
    y += heightOf(place) + gaps[i]!
    return place
  })
  return { width, height: isDivided(needs, room) ? space.h : y, sections }
}

/** Places the sections of a horizontal legend side by side, and headings above the sections nested in them. */
function arrangeInRow(parts: Part[], space: Size, measures: Measures): Arrangement {
  const { columnGap } = measures
  // With a smaller gap, the first marker of a section would seem to belong to the name before it.
  const sectionGap = Math.max(measures.sectionGap, columnGap)
  const parallel = parts.filter(({ isHeading }) => !isHeading)
  const room = space.w - sectionGap * (parallel.length - 1)
  const needs = parallel.map(({ titleWidth, itemWidths }) =>
    Math.max(titleWidth, sumOfColumns(itemWidths, measures)),
  )
  const shares = shareWidth(
    room,
    needs,
    parallel.map(({ items }) => items.length),
  )
  const places = new Map<Part, SectionPlace>()
  let [x, width, height] = [0, -sectionGap, 0]
  parallel.forEach((part, i) => {
    const y = sum(part.headings.map(({ titleHeight }) => titleHeight))
    const size = { w: shares[i]!, h: space.h - y }
    const { itemWidths } = part
    const fitting = wholePart((size.w + columnGap) / (Math.max(...itemWidths) + columnGap))
    const columns = sumOfColumns(itemWidths, measures) <= size.w ? itemWidths.length : fitting
    const grid = arrangeItems(part, size, columns, false, measures)
    places.set(part, placeSection(part, grid, { x, y, width: size.w }))
    x += size.w + sectionGap
    width += widthOf(part, grid, measures) + sectionGap
    height = Math.max(height, y + heightOf(grid))
  })
  for (const part of parts.filter(({ isHeading }) => isHeading)) {
    const nested = parallel.filter(({ headings }) => headings.includes(part)).map(below => places.get(below)!)
    const [first, last] = [nested[0]!, nested.at(-1)!]
    const y = sum(part.headings.map(({ titleHeight }) => titleHeight))
    const grid = arrangeItems(part, { w: space.w, h: space.h - y }, 1, false, measures)
    places.set(part, placeSection(part, grid, { x: first.x, y, width: last.x + last.width - first.x }))
  }
  return {
    width: isDivided(needs, room) ? space.w : Math.min(Math.max(0, width), space.w),
    height,
    sections: parts.map(part => places.get(part)!),
  }
}

/**
 * Whether sections have to share the room. The legend then requests all of it, as less would be divided differently.
 */
function isDivided(needs: number[], room: number): boolean {
  return needs.length > 1 && sum(needs) > room
}

function arrangeItems(
  part: Part,
  { w, h }: Size,
  wantedColumns: number,
  canScroll: boolean,
  measures: Measures,
): Grid {
  const { items, titleHeight: wanted, itemWidths } = part
  const { rowHeight, rowGap, columnGap, markerSize, markerGap, leastName } = measures
  const titleHeight = fitTitle(wanted, h, measures)
  const left = h - titleHeight
  const scrolls = canScroll && left >= BUTTONS_HEIGHT + rowHeight
  const fitting = scrolls ? items.length : Math.max(0, wholePart((left + rowGap) / (rowHeight + rowGap)))
  const mostRows = Math.min(Math.ceil(items.length / Math.max(1, wantedColumns)), fitting)
  const columns = mostRows && Math.ceil(items.length / mostRows)
  // Spreads the items evenly over the columns.
  const rows = columns && Math.ceil(items.length / columns)
  const most = Math.floor((w - columnGap * (columns - 1)) / columns)
  if (!columns || most < markerSize) {
    const isLegible = !items.length
    if (titleHeight && !isLegible) {
      return arrangeItems({ ...part, titleHeight: 0 }, { w, h }, wantedColumns, canScroll, measures)
    }
    return { titleHeight, rows: 0, columnWidths: [], itemsHeight: 0, viewHeight: 0, isLegible }
  }
  const itemsHeight = rows * (rowHeight + rowGap) - rowGap
  const grid = { titleHeight, rows, itemsHeight, viewHeight: Math.min(left, itemsHeight) }
  if (rows === 1 && sumOfColumns(itemWidths, measures) <= w) {
    return { ...grid, columnWidths: itemWidths, isLegible: true }
  }
  const widest = Math.max(...itemWidths)
  return {
    ...grid,
    columnWidths: Array.from({ length: columns }, () => Math.min(widest, most)),
    isLegible: most >= Math.min(widest, markerSize + markerGap + leastName),
  }
}

function placeSection(
  { section, items }: Part,
  grid: Grid,
  place: { x: number; y: number; width: number },
): SectionPlace {
  return { ...grid, ...place, section, items }
}

function heightOf({ titleHeight, viewHeight }: Grid): number {
  return titleHeight + viewHeight
}

function widthOf({ titleWidth }: Part, { columnWidths }: Grid, measures: Measures): number {
  return Math.max(titleWidth, sumOfColumns(columnWidths, measures))
}

/** Includes the gaps between the columns. */
function sumOfColumns(widths: number[], { columnGap }: Measures): number {
  return sum(widths) + columnGap * (widths.length - 1)
}

/** Divides the width by the number of items, unless that leaves a section short of room that others do not need. */
function shareWidth(room: number, needs: number[], itemCounts: number[]): number[] {
  const shares = itemCounts.map(count => Math.round((count / sum(itemCounts)) * room))
  return needs.every((need, i) => need <= shares[i]!) ? shares : fairShares(room, needs)
}

/** Divides the room equally, but distributes what one does not need among the others. */
export function fairShares(room: number, needs: number[]): number[] {
  const shares = needs.slice()
  let left = room
  let open = needs.length
  for (const [need, i] of needs.map((need, i) => [need, i] as const).sort(([a], [b]) => a - b)) {
    shares[i] = Math.min(need, left / open)
    left -= shares[i]!
    open--
  }
  return shares
}

function sum(values: number[]): number {
  return values.reduce((total, value) => total + value, 0)
}

/** Rounds down, but tolerates rounding errors just below a whole number. */
function wholePart(value: number): number {
  return Math.floor(value + 1e-6)
}
