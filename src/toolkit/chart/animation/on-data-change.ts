import {
  type KroContainer,
  KroDataAnimationHandler,
  KroMarker,
  KroObj,
  type KroPlayable,
  KroPolygon,
  KroPolyline,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { Drawing } from '../drawing.ts'
import type { KroChartObjPeer } from '../interaction/logical-objects.ts'
import { KroDC2DBar } from './bar-change.ts'
import { KroDCLineArea } from './line-area-change.ts'
import { KroDCMarker } from './marker-change.ts'
import type { DataChange, KroDCAbstract } from './shape-change.ts'

/** Animates every shape of a chart from the old data to the new. */
export const KroAnimOnDC = {
  /**
   * Creates the animation and moves the shapes to where it starts. The duration is in seconds. `passing` gets the
   * shapes that are shown only during the animation, such as removed ones.
   */
  createAnimation(
    former: Drawing,
    chart: KroChartImpl,
    drawing: Drawing,
    duration: number,
    passing: KroContainer,
  ): KroPlayable | undefined {
    const change = { former, chart, duration, passing }
    const [oldObjects, newObjects] = [former, drawing].map(({ plot }) => plot?.objects ?? [])
    const handler = new KroDataAnimationHandler(chart.getContext())
    if (former.pie && drawing.pie) {
      drawing.pie.animateUpdate(handler, former.pie)
    } else if (former.type === drawing.type && oldObjects?.length && newObjects?.length) {
      handler.constructAnimation(
        oldObjects.map(peer => changeOf(change, peer, former)),
        newObjects.map(peer => changeOf(change, peer, drawing)),
      )
    }
    return handler.getNumPlayables() ? handler.getAnimation() : undefined
  },
}
KroObj.createSubclass(KroAnimOnDC, KroObj, 'KroAnimOnDC')

/** Returns the animation of a shape. Undefined for invisible markers, which exist only for the pointer. */
function changeOf(change: DataChange, peer: KroChartObjPeer, holder: Drawing): KroDCAbstract | undefined {
  const [shape] = peer.getDisplayables()
  if (shape instanceof KroPolyline) return new KroDCLineArea(change, peer)
  if (shape instanceof KroPolygon) {
    const isBar = peer.getGroupIndex() >= 0
    return isBar ? new KroDC2DBar(change, peer) : new KroDCLineArea(change, peer)
  }
  const hasMarkers =
    KroChartTypeUtils.isScatter(change.chart) ||
    KroChartTypeUtils.isBubble(change.chart) ||
    KroChartDataUtils.getSeriesItem(holder, peer.getSeriesIndex())?.markerDisplayed
  return shape instanceof KroMarker && hasMarkers ? new KroDCMarker(change, peer) : undefined
}
