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
  /** The title takes its room out of the space. */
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
   * The whole length of the space, and across it what title and labels take. That may be more than there is: the title
   * comes on top, and names are cut, but numbers are not.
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
    // Spare room, since a label that is a little too wide would be cut.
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

/** Below its tick, or in front of it where the axis stands at a side. What is cut has its whole text as a tip. */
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
