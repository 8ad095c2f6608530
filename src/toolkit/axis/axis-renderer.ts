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
import type { PlacedLabel } from './label-row.ts'
import { isHorizontal, KroAxisDefaults } from './options.ts'

/** Draws the title of an axis along the outer edge of its space, and its labels next to the plot area. */
export const KroAxisRenderer = {
  /** Draws the title, which reduces the space, and then the labels. */
  render(axis: KroAxis, space: KroRectangle): void {
    const model = makeModel(axis, space)
    renderTitle(axis, space)
    if (!axis.Options.tickLabel.rendered) return
    const across = isHorizontal(axis.Options) ? space.h : space.w
    for (const label of model.layOutLabels(axis.getContext(), { across, along: axis._labelRange })) {
      renderLabel(axis, model, label, space)
    }
  },

  /**
   * Returns the whole length of the space and, across it, the room that title and labels need. That may be more than
   * there is: the title is added to the labels, and while names are cut, numbers are not.
   */
  getPreferredSize(axis: KroAxis, space: KroRectangle): { width: number; height: number } {
    const { Options: options } = axis
    const context = axis.getContext()
    const model = makeModel(axis, space)
    const horizontal = isHorizontal(options)
    const room = horizontal ? space.h : space.w

    const { title } = axis.__getData()
    const wanted = title ? KroAxisRenderer.getLineHeight(context, options.titleStyle) : 0
    const titleHeight = wanted <= room ? wanted : 0
    const gap = titleHeight && KroAxisDefaults.getGapSize(options, options.layout.titleGap)
    const labels = options.tickLabel.rendered
      ? model.layOutLabels(context, { across: room, along: axis._labelRange, isWish: true })
      : []
    const labelSize = Math.max(0, ...labels.map(({ size }) => (horizontal ? size.h : size.w)))
    const taken = titleHeight + (labelSize && gap + labelSize)

    if (horizontal) return { width: space.w, height: taken }
    // Adds spare room, since a label that is slightly too wide would be cut.
    const width = Math.max(taken, Math.min(taken + Math.max(1, taken / 10), room))
    return { width, height: space.h }
  },

  getLineHeight(context: KroContext, style: string): number {
    const meter = new KroText(context)
    meter.setCSSStyle(new KroCSSStyle(style))
    return meter.measureText('0').h
  },
}
KroObj.createSubclass(KroAxisRenderer, KroObj, 'KroAxisRenderer')

/** Creates the model of the axis, whose values span the whole length of the space. */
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
  // A title on the left reads upwards, and one on the right downwards.
  const isLeft = options.position === 'left'
  text.setRotation(isLeft ? 1.5 * Math.PI : 0.5 * Math.PI)
  text.setTranslateX(isLeft ? space.x : space.x + space.w)
  text.setTranslateY(space.y + space.h / 2 + (isLeft ? width / 2 : -width / 2))
  if (isLeft) space.x += height + gap
  space.w -= height + gap
}

/**
 * Draws a label below its tick, or beside it on a vertical axis. A label that is cut shows its whole text as a tooltip.
 */
function renderLabel(axis: KroAxis, model: KroAxisInfo, label: PlacedLabel, space: KroRectangle): void {
  const { lines, coord, size, whole } = label
  const lineHeight = size.h / lines.length
  lines.forEach((line, i) => {
    const text = model.CreateLabel(axis.getContext(), line, coord)
    if (isHorizontal(axis.Options)) {
      text.alignTop()
      text.setY(space.y + i * lineHeight)
    } else {
      text.setX(space.x + space.w)
      text.setY(coord + (i - (lines.length - 1) / 2) * lineHeight)
      KroLayoutUtils.alignTextEnd(text)
    }
    if (whole) axis.__getEventManager().associate(text, new KroSimpleObjPeer(whole))
    axis.addChild(text)
  })
}
