import {
  type KroContext,
  KroCSSStyle,
  KroLayoutUtils,
  KroObj,
  KroRectangle,
  KroSimpleObjPeer,
  KroText,
} from '#toolkit'
import type { KroAxis } from './axis.ts'
import { KroAxisInfo } from './axis-info.ts'
import { KroChartTextUtils } from './chart-text.ts'
import { isHorizontal, KroAxisDefaults } from './options.ts'

/** Draws the title of an axis along the outer edge of its space, and its labels next to the plot area. */
export const KroAxisRenderer = {
  /** The title takes its room out of the space. */
  render(axis: KroAxis, space: KroRectangle): void {
    const model = makeModel(axis, space)
    renderTitle(axis, space)
    if (!axis.Options.tickLabel.rendered) return
    const labels = model.getLabels(axis.getContext(), axis._labelRange)
    if (isHorizontal(axis.Options)) renderHorizontalLabels(axis, labels, space)
    else renderVerticalLabels(axis, labels, space)
  },

  /** The whole length of the space, and across it what title and labels take. */
  getPreferredSize(axis: KroAxis, space: KroRectangle): { width: number; height: number } {
    const { Options: options } = axis
    const context = axis.getContext()
    const model = makeModel(axis, space)
    const horizontal = isHorizontal(options)
    const room = horizontal ? space.h : space.w

    const { title } = axis.__getData()
    const titleHeight = title ? measureTitle(context, title, options.titleStyle) : 0
    const labels = options.tickLabel.rendered ? model.layOutLabels(context) : []
    const labelSize = Math.max(0, ...labels.map(({ size }) => (horizontal ? size.h : size.w)))
    const taken = [titleHeight <= room ? titleHeight : 0, labelSize].filter(part => part)
    const gap = taken.length > 1 ? KroAxisDefaults.getGapSize(options, options.layout.titleGap) : 0
    const across = taken.reduce((sum, part) => sum + part, gap)

    if (horizontal) return { width: space.w, height: Math.min(across, room) }
    // Spare room, since a label that is a little too wide would be cut.
    return { width: Math.min(across + Math.max(1, across / 10), room), height: space.h }
  },
}
KroObj.createSubclass(KroAxisRenderer, KroObj, 'KroAxisRenderer')

function measureTitle(context: KroContext, title: string, style: string): number {
  const meter = new KroText(context)
  meter.setCSSStyle(new KroCSSStyle(style))
  return meter.measureText(title).h
}

/** The values run along the whole length of the space. */
function makeModel(axis: KroAxis, space: KroRectangle): KroAxisInfo {
  const model = KroAxisInfo.newInstance(axis.__getData(), axis.Options, space)
  axis.__setInfo(model)
  return model
}

function renderTitle(axis: KroAxis, space: KroRectangle): void {
  const { Options: options } = axis
  const { title } = axis.__getData()
  if (!title) return
  const [length, room] = isHorizontal(options) ? [space.w, space.h] : [space.h, space.w]
  const manager = axis.__getEventManager()
  const text = KroChartTextUtils.createText(manager, axis, title, options.titleStyle, 0, 0, length, room)
  if (!text) return

  KroLayoutUtils.alignTextStart(text)
  const { w: width, h: height } = text.getDimensions() ?? new KroRectangle()
  const gap = KroAxisDefaults.getGapSize(options, options.layout.titleGap)
  if (isHorizontal(options)) {
    KroLayoutUtils.position(space, options.position!, text, width, height, gap)
    return
  }
  // A title at the side reads upwards on the left, and downwards on the right.
  const isLeft = options.position === 'left'
  text.setRotation(isLeft ? 1.5 * Math.PI : 0.5 * Math.PI)
  text.setTranslateX(isLeft ? space.x : space.x + space.w)
  text.setTranslateY(space.y + space.h / 2 + (isLeft ? width / 2 : -width / 2))
  if (isLeft) space.x += height + gap
  space.w -= height + gap
}

function renderHorizontalLabels(axis: KroAxis, labels: KroText[], space: KroRectangle): void {
  for (const label of labels) {
    label.alignTop()
    label.setY(space.y)
    axis.addChild(label)
  }
}

/** The labels end at the right edge. What is too wide is cut, and has its whole text as a tip. */
function renderVerticalLabels(axis: KroAxis, labels: KroText[], space: KroRectangle): void {
  for (const label of labels) {
    const text = label.getTextString()
    if (!label.truncateToSpace(axis, space.w, space.h)) continue
    if (label.isTruncated()) axis.__getEventManager().associate(label, new KroSimpleObjPeer(text))
    label.setX(space.x + space.w)
    KroLayoutUtils.alignTextEnd(label)
    axis.addChild(label)
  }
}
