import {
  KroAnimator,
  type KroDataAnimationHandler,
  type KroMarker,
  KroMatrix,
  KroObj,
  KroSolidFill,
} from '#toolkit'
import { recordOf } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroDCAbstract } from './shape-change.ts'

/**
 * Animates markers to their new position and size. If the value has changed, a tinted ghost of the old one moves along.
 */
export class KroDCMarker extends KroDCAbstract<KroMarker> {
  animateUpdate(handler: KroDataAnimationHandler, old: KroDCMarker): void {
    const [ghost, marker] = [old._shape, this._shape]
    // A marker without a size cannot be scaled to that of the other one.
    if (![ghost, marker].every(shape => shape.getWidth() && shape.getHeight())) return
    const start = layOver(marker, ghost)
    start.concat(ghost.getMatrix())
    const end = marker.getMatrix()
    if (start.equals(end)) return

    const animation = this._newAnimation()
    const animator = animation.getAnimator()
    animator.addProp(KroAnimator.TYPE_MATRIX, marker, marker.getMatrix, marker.setMatrix, end.clone())
    marker.setMatrix(start)
    handler.add(animation)
    if (KroChartStyleUtils.getAnimationIndicators(this._change.chart) === 'none' || !this._isValueChange(old))
      return

    const isScatter = KroChartTypeUtils.isScatter(this._change.chart)
    ghost.setFill(isScatter ? new KroSolidFill('#FFFF2B', 0.7) : new KroSolidFill('#D5D500', 0.4))
    old._letPass()
    animator.addProp(KroAnimator.TYPE_MATRIX, ghost, ghost.getMatrix, ghost.setMatrix, layOver(ghost, marker))
    animator.addProp(KroAnimator.TYPE_NUMBER, ghost, ghost.getAlpha, ghost.setAlpha, 0)
    animator.addProp(KroAnimator.TYPE_NUMBER, marker, marker.getAlpha, marker.setAlpha, marker.getAlpha())
    marker.setAlpha(0)
  }

  _isValueChange(old: KroDCMarker): boolean {
    const { former, chart } = this._change
    const [from, to] = [
      KroChartDataUtils.getDataItem(former, old._peer.getSeriesIndex(), old._peer.getGroupIndex()),
      KroChartDataUtils.getDataItem(chart, this._peer.getSeriesIndex(), this._peer.getGroupIndex()),
    ].map(recordOf)
    return (['x', 'y', 'z'] as const).some(key => from?.[key] !== to?.[key])
  }
}
KroObj.createSubclass(KroDCMarker, KroDCAbstract, 'KroDCMarker')

/** Returns the transform that moves the box of one marker over that of another. */
function layOver(marker: KroMarker, other: KroMarker): KroMatrix {
  const matrix = new KroMatrix(marker.getContext())
  matrix.translate(-marker.getX(), -marker.getY())
  matrix.scale(other.getWidth() / marker.getWidth(), other.getHeight() / marker.getHeight())
  matrix.translate(other.getX(), other.getY())
  return matrix
}
