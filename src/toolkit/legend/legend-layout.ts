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

/** How large texts are in the styles of a legend. */
export interface LegendMeter {
  title(text: string): Size
  sectionTitle(text: string): Size
  item(text: string): Size
}

/** Where things stand in a legend, without its outer gaps. */
export interface LegendLayout extends Arrangement {
  /** With the gap below the title, as everywhere here. */
  titleHeight: number
  /** Every item is there, and its name whole or cut to something that still tells it. */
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

/** The items go down the first column, then down the next. */
interface Grid {
  titleHeight: number
  rows: number
  /** All the same, or in a single row each as its item needs. Without room for the items there are no columns. */
  columnWidths: number[]
  itemsHeight: number
  /** What the items have of their height. With less than all of it they scroll. */
  viewHeight: number
  isLegible: boolean
}

/** In pixels, the gaps scaled. */
export interface Measures extends LegendLayoutOptions {
  rowHeight: number
  /** The width of a name that is cut and still tells something. */
  leastName: number
}

/** A section with what it would like to have. */
interface Part {
  section: LegendSection
  items: LegendItem[]
  /** Its title stands above the sections that are nested in it. */
  isHeading: boolean
  headings: Part[]
  titleWidth: number
  titleHeight: number
  itemWidths: number[]
}

/** What the buttons of a scrolling section take of its height. */
const BUTTONS_HEIGHT = 32

/** Lays a legend out within the space, and takes no more of it than it needs. Titles give way to what they are for. */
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

/** Where an item stands. */
export interface ItemPlace {
  markerX: number
  /** Where the text begins, also one that runs from right to left. */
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

/** A title that is too high is left out. */
function fitTitle(titleHeight: number, room: number, { titleGap }: Measures): number {
  return titleHeight - titleGap <= room ? titleHeight : 0
}

/** The sections in the order of drawing: each before those that are nested in it. */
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

/** In a vertical legend the sections share the height. What does not fit goes into more columns, or scrolls. */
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

/** In a horizontal legend the sections share the width, and headings stand above those that are nested in them. */
function arrangeInRow(parts: Part[], space: Size, measures: Measures): Arrangement {
  const { columnGap } = measures
  // Else the first symbol of a section would seem to belong to the name before it.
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
    width: isDivided(needs, room) ? space.w : Math.max(0, width),
    height,
    sections: parts.map(part => places.get(part)!),
  }
}

/** Sections that have to share come out differently in less room, so the legend then asks for all of it. */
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
  const rows = Math.min(Math.ceil(items.length / Math.max(1, wantedColumns)), fitting)
  const columns = rows && Math.ceil(items.length / rows)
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

/** With the gaps between them. */
function sumOfColumns(widths: number[], { columnGap }: Measures): number {
  return sum(widths) + columnGap * (widths.length - 1)
}

/** By the number of items, unless that leaves one short of room that others can spare. */
function shareWidth(room: number, needs: number[], itemCounts: number[]): number[] {
  const shares = itemCounts.map(count => Math.round((count / sum(itemCounts)) * room))
  return needs.every((need, i) => need <= shares[i]!) ? shares : fairShares(room, needs)
}

/** Whoever needs less than an equal share leaves the rest to the others. */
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

/** Shares that add up to a whole may miss it by a trifle. */
function wholePart(value: number): number {
  return Math.floor(value + 1e-6)
}
