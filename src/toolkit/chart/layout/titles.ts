import { KroChartTextUtils } from '#axis'
import {
  type KroContainer,
  KroLayoutUtils,
  KroLine,
  KroRectangle,
  KroSolidStroke,
  KroStyleUtils,
  type KroText,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDefaults } from '../options/defaults.ts'

export function renderTitles(chart: KroChartImpl, container: KroContainer, space: KroRectangle): void {
  const { title, subtitle } = chart.getData()
  if (!title) return
  const options = chart.getOptions()
  const titleText = createText(chart, container, space, title, options.title.style)
  const subtitleText = createText(chart, container, space, subtitle, options.subtitle.style)
  const height = placeTitles(chart, space, titleText, subtitleText)
  space.y += height
  space.h -= height
  if (options.titleSeparator.rendered) renderSeparator(chart, container, space)
}

/** Places the subtitle next to the title, or below it if the line is too short for both. Returns their height. */
function placeTitles(
  chart: KroChartImpl,
  space: KroRectangle,
  title: KroText | null,
  subtitle: KroText | null,
): number {
  const { titleSeparatorGap, titlePlotAreaGap, titleSubtitleGapWidth } = chart.getOptions().layout
  const { title: titleOptions, titleSeparator } = chart.getOptions()
  const gapBelow = KroChartDefaults.getGapSize(
    chart,
    titleSeparator.rendered ? titleSeparatorGap : titlePlotAreaGap,
  )
  if (!title || !subtitle) {
    const text = title ?? subtitle
    if (!text) return 0
    const { w, h } = sizeOf(text)
    KroLayoutUtils.align(space, titleOptions.hAlign, text, w)
    return h + gapBelow
  }

  const gapBetween = KroChartDefaults.getGapSize(chart, titleSubtitleGapWidth)
  const [titleSize, subtitleSize] = [sizeOf(title), sizeOf(subtitle)]
  const lineWidth = titleSize.w + gapBetween + subtitleSize.w
  if (lineWidth <= space.w) {
    const [first, second] = KroStyleUtils.isLocaleR2L() ? [subtitle, title] : [title, subtitle]
    KroLayoutUtils.align(space, titleOptions.hAlign, first, lineWidth)
    second.setX(first.getX() + sizeOf(first).w + gapBetween)
    subtitle.setY(space.y + titleSize.h - subtitleSize.h)
    return titleSize.h + gapBelow
  }

  KroLayoutUtils.align(space, 'start', title, titleSize.w)
  KroLayoutUtils.align(space, 'start', subtitle, subtitleSize.w)
  subtitle.setY(space.y + titleSize.h)
  return titleSize.h + subtitleSize.h + gapBelow
}

function renderSeparator(chart: KroChartImpl, container: KroContainer, space: KroRectangle): void {
  const { titleSeparator, layout } = chart.getOptions()
  const { x, y, w } = space
  for (const [index, color] of [titleSeparator.upperColor, titleSeparator.lowerColor].entries()) {
    const line = new KroLine(chart.getContext(), x, y + index, x + w, y + index)
    line.setStroke(new KroSolidStroke(color))
    container.addChild(line)
  }
  const height = 2 + KroChartDefaults.getGapSize(chart, layout.titlePlotAreaGap)
  space.y += height
  space.h -= height
}

/** Draws the footnote at the bottom of the space. */
export function renderFootnote(chart: KroChartImpl, container: KroContainer, space: KroRectangle): void {
  const { footnote: options, layout } = chart.getOptions()
  const text = createText(chart, container, space, chart.getData().footnote, options.style)
  if (!text) return
  const { w, h } = sizeOf(text)
  KroLayoutUtils.align(space, options.hAlign, text, w)
  text.setY(space.y + space.h - h)
  space.h -= h + KroChartDefaults.getGapSize(chart, layout.footnoteGap)
}

/** Returns null if there is no text, or no room for it. */
function createText(
  chart: KroChartImpl,
  container: KroContainer,
  { x, y, w, h }: KroRectangle,
  words: string | undefined,
  style: string,
): KroText | null {
  if (!words) return null
  const manager = chart.getEventManager()
  const text = KroChartTextUtils.createText(manager, container, words, style, x, y, w, h)
  if (text) KroLayoutUtils.alignTextStart(text)
  return text
}

function sizeOf(text: KroText): KroRectangle {
  return text.getDimensions() ?? new KroRectangle()
}
