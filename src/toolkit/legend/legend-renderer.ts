import {
  type KroContainer,
  type KroContext,
  KroHandle,
  KroLayoutUtils,
  KroLine,
  KroMarker,
  KroObj,
  KroPatternFill,
  KroRect,
  KroRectangle,
  KroScrollableLegend,
  type KroShape,
  KroSimpleObjPeer,
  KroSolidFill,
  KroSolidStroke,
  KroStroke,
  KroStyleUtils,
  type KroText,
  type LogicalObject,
} from '#toolkit'
import type { KroLegend } from './legend.ts'
import {
  type ItemPlace,
  type LegendMeter,
  layOutLegend,
  type Measures,
  placeItem,
  type SectionPlace,
} from './legend-layout.ts'
import { KroLegendObjPeer } from './legend-object.ts'
import { KroLegendDefaults, type LegendAlign, type LegendItem, type LegendOptions } from './options.ts'

const LINE_WIDTH = 3
const LINE_LENGTH = 10
const LINE_MARKER_SIZE = 7

export interface LegendSize {
  width: number
  height: number
  /** If false, names are missing or cut beyond recognition. */
  isLegible: boolean
}

export const KroLegendRenderer = {
  getPreferredSize(legend: KroLegend, maxWidth: number, maxHeight: number): LegendSize {
    const options = legend.__getOptions()
    const space = { w: maxWidth, h: maxHeight }
    const { width, height, isLegible } = layOutLegend(legend.__getData(), options, space, newMeter(legend))
    const { gapWidth, gapHeight } = outerGaps(options)
    return { width: width + 2 * gapWidth, height: height + 2 * gapHeight, isLegible }
  },

  render(legend: KroLegend, space: KroRectangle): void {
    const options = legend.__getOptions()
    const { gapWidth, gapHeight } = outerGaps(options)
    // An empty legend has the width of its gaps.
    if (space.w === 2 * gapWidth) return
    renderBackground(legend, space)
    const content = new KroRectangle(
      space.x + gapWidth,
      space.y + gapHeight,
      space.w - 2 * gapWidth,
      space.h - 2 * gapHeight,
    )
    const data = legend.__getData()
    const layout = layOutLegend(data, options, content, newMeter(legend))
    if (layout.titleHeight) renderTitle(legend, data.title, options.titleStyle, options.titleHalign, content)
    // Sections start at the side where reading starts, even if the legend has more room than it needs.
    const isR2L = KroStyleUtils.isLocaleR2L()
    layout.sections.forEach((section, index) => {
      const x = content.x + (isR2L ? content.w - section.x - section.width : section.x)
      const place = { ...section, x, y: section.y + content.y }
      renderSection(legend, place, index, layout.measures)
    })
  },
}
KroObj.createSubclass(KroLegendRenderer, KroObj, 'KroLegendRenderer')

function outerGaps(options: LegendOptions): { gapWidth: number; gapHeight: number } {
  const { outerGapWidth, outerGapHeight } = options.layout
  return {
    gapWidth: KroLegendDefaults.getGapSize(options, outerGapWidth),
    gapHeight: KroLegendDefaults.getGapSize(options, outerGapHeight),
  }
}

function newMeter(legend: KroLegend): LegendMeter {
  const { titleStyle, sectionTitleStyle, textStyle } = legend.__getOptions()
  const texts = legend.__getTexts()
  return {
    title: text => texts.measure(text, titleStyle),
    sectionTitle: text => texts.measure(text, sectionTitleStyle),
    item: text => texts.measure(text, textStyle),
  }
}

function renderBackground(legend: KroLegend, { x, y, w, h }: KroRectangle): void {
  const { backgroundColor, borderColor } = legend.__getOptions()
  if (!backgroundColor && !borderColor) return
  const background = new KroRect(legend.getContext(), x, y, w, h)
  background.setFill(backgroundColor ? new KroSolidFill(backgroundColor) : undefined)
  if (borderColor) {
    background.setStroke(new KroSolidStroke(borderColor))
    background.setPixelHinting(true)
  }
  legend.addChild(background)
}

/** Draws a title at the top of the space. If it is cut, its tooltip shows the full text. */
function renderTitle(
  legend: KroLegend,
  title: string | null | undefined,
  style: string | null | undefined,
  align: LegendAlign | null | undefined,
  space: KroRectangle,
): void {
  const text = legend.__getTexts().newText(title!, style).truncateToSpace(legend, space.w, space.h)
  if (!text) return
  if (text.isTruncated()) legend.__getEventManager().associate(text, new KroSimpleObjPeer(title!))
  text.setX(space.x)
  text.setY(space.y)
  KroLayoutUtils.alignTextStart(text)
  KroLayoutUtils.align(space, align ?? 'start', text, text.getDimensions()?.w ?? 0)
  legend.addChild(text)
}

function renderSection(legend: KroLegend, place: SectionPlace, index: number, measures: Measures): void {
  const { sectionTitleStyle, sectionTitleHalign } = legend.__getOptions()
  const { section, items, x, y, width, titleHeight, viewHeight, itemsHeight } = place
  if (titleHeight) {
    const space = new KroRectangle(x, y, width, titleHeight + viewHeight)
    renderTitle(legend, section.title, sectionTitleStyle, sectionTitleHalign, space)
  }
  if (!place.columnWidths.length) return

  const scrolls = viewHeight < itemsHeight
  const view = new KroRectangle(x, y + titleHeight, width, viewHeight)
  const handle = scrolls ? newHandle(legend, view, index) : undefined
  const scroller = handle && newScroller(legend, view, handle, itemsHeight, items.length)
  const isR2L = KroStyleUtils.isLocaleR2L()
  items.forEach((item, i) => {
    const obj = renderItem(legend, handle ?? legend, item, placeItem(place, i, measures, isR2L), measures)
    scroller?.__registerObject(obj)
  })
}

function newHandle(legend: KroLegend, { x, y, w, h }: KroRectangle, index: number): KroHandle {
  const clipId = `${legend.getId()}_${index}`
  const handle = new KroHandle(
    legend.getContext(),
    'legendHandler',
    [x, y, x + w, y + h],
    new KroRectangle(x, y, w, h),
    clipId,
  )
  legend.addChild(handle)
  return handle
}

/** Draws the buttons over the items, whose visible area they reduce. */
function newScroller(
  legend: KroLegend,
  { x, y, w, h }: KroRectangle,
  handle: KroHandle,
  itemsHeight: number,
  itemCount: number,
): KroScrollableLegend {
  const scroller = new KroScrollableLegend(legend.getContext(), x, y, w, h, itemsHeight, handle, itemCount)
  legend.addChild(scroller)
  legend.__registerScrollableSection(scroller)
  handle.render()
  return scroller
}

function renderItem(
  legend: KroLegend,
  container: KroContainer,
  item: LegendItem,
  place: ItemPlace,
  { markerSize, rowHeight }: Measures,
): LogicalObject {
  const middle = place.y + rowHeight / 2
  const symbol = newSymbol(legend.getContext(), item, place.markerX, middle, markerSize)
  const text = item.text ? newItemText(legend, item.text, place.textWidth) : undefined
  container.addChild(symbol)
  if (text) {
    text.setX(place.textX)
    text.setY(middle)
    container.addChild(text)
  }
  // If the text is cut or missing, a tooltip shows it.
  const tooltip = text && !text.isTruncated() ? undefined : (item.text ?? undefined)
  const obj = KroLegendObjPeer.associate(text ? [symbol, text] : [symbol], legend, item, tooltip)
  if (item.visibility === 'hidden') symbol.setHollow(item.color ?? undefined)
  return obj
}

function newItemText(legend: KroLegend, text: string, width: number): KroText | undefined {
  const { textStyle } = legend.__getOptions()
  const texts = legend.__getTexts()
  const shape = texts.newText(text, textStyle)
  shape.alignCenter()
  if (KroStyleUtils.isLocaleR2L()) KroLayoutUtils.alignTextEnd(shape)
  if (texts.measure(text, textStyle).w <= width) return shape
  return shape.truncateToSpace(legend, width, Number.POSITIVE_INFINITY)
}

/** Creates a marker, a short line or both, vertically centred at `middle`. */
function newSymbol(context: KroContext, item: LegendItem, x: number, middle: number, size: number): KroShape {
  if (item.shape !== 'line' && item.shape !== 'lineWithMarker')
    return newMarker(context, item, x, middle, size)
  const line = new KroLine(context, x, middle, x + LINE_LENGTH, middle)
  const stroke = new KroSolidStroke(item.color ?? undefined, 1, LINE_WIDTH)
  stroke.setType(KroStroke.convertTypeString(item.lineStyle ?? undefined))
  line.setStroke(stroke)
  if (item.shape === 'lineWithMarker') {
    const markerX = x + (LINE_LENGTH - LINE_MARKER_SIZE) / 2
    line.addChild(newMarker(context, item, markerX, middle, LINE_MARKER_SIZE))
  }
  return line
}

function newMarker(
  context: KroContext,
  item: LegendItem,
  x: number,
  middle: number,
  size: number,
): KroMarker {
  const shape = KroMarker.convertShapeString(item.markerShape || item.shape || 'square')
  const marker = new KroMarker(context, shape, x, middle - size / 2, size, size)
  const color = item.markerColor || item.color || '#999999'
  marker.setFill(item.pattern ? new KroPatternFill(item.pattern, color, '#FFFFFF') : new KroSolidFill(color))
  if (item.borderColor) marker.setStroke(new KroSolidStroke(item.borderColor))
  return marker
}
