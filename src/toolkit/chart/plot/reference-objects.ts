import {
  type KroContainer,
  type KroContext,
  KroLine,
  KroObj,
  KroPolygon,
  type KroRectangle,
  type KroShape,
  KroSimpleObjPeer,
  KroSolidFill,
  KroSolidStroke,
  KroStroke,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { ReferenceObject } from '../data/chart-data.ts'
import { KroChartRefObjUtils } from '../data/reference-objects.ts'
import type { ChartAxes } from '../drawing.ts'
import type { KroChartAxis } from '../layout/chart-axis.ts'
import { KroChartTooltipUtils } from '../text/tooltip-utils.ts'

/** Draws reference lines and areas, behind the data or in front of them. */
export const KroRefObjRenderer = {
  renderBackgroundObjects(
    chart: KroChartImpl,
    container: KroContainer,
    axes: ChartAxes,
    bounds: KroRectangle,
  ): void {
    renderObjects(chart, container, axes, bounds, 'back')
  },

  renderForegroundObjects(
    chart: KroChartImpl,
    container: KroContainer,
    axes: ChartAxes,
    bounds: KroRectangle,
  ): void {
    renderObjects(chart, container, axes, bounds, 'front')
  },
}
KroObj.createSubclass(KroRefObjRenderer, KroObj, 'KroRefObjRenderer')

function renderObjects(
  chart: KroChartImpl,
  container: KroContainer,
  { x, y, y2 }: ChartAxes,
  bounds: KroRectangle,
  location: 'back' | 'front',
): void {
  const { getXAxisObjects, getYAxisObjects, getY2AxisObjects, getLocation } = KroChartRefObjUtils
  const axes: [KroChartAxis | undefined, ReferenceObject[]][] = [
    [x, getXAxisObjects(chart)],
    [y, getYAxisObjects(chart)],
    [y2, getY2AxisObjects(chart)],
  ]
  for (const [axis, refObjs] of axes) {
    if (!axis || axis.isGroupAxis()) continue
    const isHorizontal = ['top', 'bottom'].includes(axis.getPosition())
    for (const refObj of refObjs) {
      const ends = refObj?.color && getLocation(refObj) === location && getEnds(axis, refObj)
      if (!ends) continue
      const shape = createShape(chart.getContext(), refObj, ends, isHorizontal, bounds)
      const tip = new KroSimpleObjPeer(KroChartTooltipUtils.getRefObjTooltip(chart, refObj, axis))
      chart.getEventManager().associate(shape, tip)
      container.addChild(shape)
    }
  }
}

/**
 * Returns the start and end of the object along its axis, which are equal for a line. Undefined if it is not visible.
 */
export function getEnds(
  axis: Pick<KroChartAxis, 'getCoordAt' | 'getBoundedCoordAt'>,
  refObj: ReferenceObject,
): [number, number] | undefined {
  if (KroChartRefObjUtils.getType(refObj) === 'line') {
    const value = Number(refObj.lineValue)
    const coord = Number.isNaN(value) ? null : axis.getCoordAt(value)
    return coord === null ? undefined : [coord, coord]
  }
  const [low, high] = [Number(refObj.lowValue), Number(refObj.highValue)]
  if (Number.isNaN(low) || Number.isNaN(high)) return undefined
  const ends: [number, number] = [axis.getBoundedCoordAt(low)!, axis.getBoundedCoordAt(high)!]
  return ends[0] === ends[1] ? undefined : ends
}

function createShape(
  context: KroContext,
  refObj: ReferenceObject,
  [low, high]: [number, number],
  isHorizontal: boolean,
  { w, h }: KroRectangle,
): KroShape {
  if (KroChartRefObjUtils.getType(refObj) === 'area') {
    const corners = isHorizontal ? [low, 0, high, 0, high, h, low, h] : [0, low, 0, high, w, high, w, low]
    const band = new KroPolygon(context, corners)
    band.setFill(new KroSolidFill(refObj.color))
    return band
  }
  const line = isHorizontal ? new KroLine(context, low, 0, low, h) : new KroLine(context, 0, low, w, low)
  const stroke = new KroSolidStroke(refObj.color, 1, refObj.lineWidth || 1)
  stroke.setStyle(KroStroke.convertTypeString(refObj.lineStyle))
  line.setStroke(stroke)
  line.setPixelHinting(true)
  return line
}
