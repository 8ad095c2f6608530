import {
  KroAnimator,
  KroCustomAnimation,
  KroEasing,
  KroMarker,
  KroMatrix,
  KroObj,
  KroParallelPlayable,
  type KroPlayable,
  KroPolygon,
  KroPolyline,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { ChartAxes, Drawing } from '../drawing.ts'
import type { KroChartObjPeer } from '../interaction/logical-objects.ts'
import { getValueAxis } from '../plot/runs.ts'
import { flattenArea, flattenBar, flattenLine } from './start-points.ts'

/** The markers of lines and areas fade in only after this fraction of the duration. */
const MARKER_START = 0.8
const POP_OVERSHOOT = 2.5
const SMALLEST_SCALE = 0.01

/**
 * Animates the first drawing of a chart: bars and areas grow from the baseline, lines unfold from their mean height,
 * and markers appear. In a pie, only the labels are animated.
 */
export const KroAnimOnDisplay = {
  /** Creates the animation and moves the shapes to where it starts. The duration is in seconds. */
  createAnimation(chart: KroChartImpl, drawing: Drawing, duration: number): KroPlayable | undefined {
    const { pie, axes, plot } = drawing
    if (pie) return pie.animateDisplay()
    const playables = plot?.objects.flatMap(peer => animate(chart, axes!, peer, duration) ?? []) ?? []
    return playables.length ? new KroParallelPlayable(chart.getContext(), playables) : undefined
  },
}
KroObj.createSubclass(KroAnimOnDisplay, KroObj, 'KroAnimOnDisplay')

function animate(
  chart: KroChartImpl,
  axes: ChartAxes,
  peer: KroChartObjPeer,
  duration: number,
): KroPlayable | undefined {
  const [shape] = peer.getDisplayables()
  if (shape instanceof KroMarker) {
    if (KroChartTypeUtils.isBubble(chart)) return slideIn(shape, duration)
    if (KroChartTypeUtils.isScatter(chart)) return popIn(shape, duration)
    return peer.getSeriesItem()?.markerDisplayed === true ? appearLast(shape, duration) : undefined
  }
  if (shape instanceof KroPolyline) return unfold(shape, flattenLine(shape.getPoints()), duration)
  if (!(shape instanceof KroPolygon)) return undefined
  if (peer.getSeriesType() === 'area') return unfold(shape, flattenArea(shape.getPoints()), duration)
  const baseline = getValueAxis(chart, axes, peer.getSeriesIndex()).getBaselineCoord()!
  const isHorizontal = KroChartTypeUtils.isHorizontal(chart)
  const start = flattenBar(shape.getPoints(), baseline, isHorizontal, KroChartTypeUtils.isStacked(chart))
  return unfold(shape, start, duration)
}

function unfold(shape: KroPolygon | KroPolyline, start: number[], duration: number): KroPlayable {
  const end = shape.getPoints()
  const animation = new KroCustomAnimation(shape.getContext(), shape, duration)
  const animator = animation.getAnimator()
  animator.addProp(KroAnimator.TYPE_NUMBER_ARRAY, shape, shape.getPoints, shape.setPoints, end)
  shape.setPoints(start)
  return animation
}

function appearLast(marker: KroMarker, duration: number): KroPlayable {
  const animation = fadeIn(marker, duration)
  const easing = (progress: number) => KroEasing.cubicInOut((progress - MARKER_START) / (1 - MARKER_START))
  animation.getAnimator().setEasing(easing)
  return animation
}

/** Bubbles keep their size and slide in from the lower right. */
function slideIn(marker: KroMarker, duration: number): KroPlayable {
  const animation = fadeIn(marker, duration)
  const animator = animation.getAnimator()
  animator.addProp(KroAnimator.TYPE_NUMBER, marker, marker.getTranslateX, marker.setTranslateX, 0)
  animator.addProp(KroAnimator.TYPE_NUMBER, marker, marker.getTranslateY, marker.setTranslateY, 0)
  marker.setTranslateX(marker.getSize() / 2)
  marker.setTranslateY(marker.getSize() / 2)
  return animation
}

function fadeIn(marker: KroMarker, duration: number): KroCustomAnimation {
  const animation = new KroCustomAnimation(marker.getContext(), marker, duration)
  animation.getAnimator().addProp(KroAnimator.TYPE_NUMBER, marker, marker.getAlpha, marker.setAlpha, 1)
  marker.setAlpha(0)
  return animation
}

/** Grows the marker from its centre, slightly overshooting its size. */
function popIn(marker: KroMarker, duration: number): KroPlayable {
  const context = marker.getContext()
  const [x, y] = [marker.getX() + marker.getWidth() / 2, marker.getY() + marker.getHeight() / 2]
  const small = new KroMatrix(context)
  small.translate(-x, -y)
  small.scale(SMALLEST_SCALE, SMALLEST_SCALE)
  small.translate(x, y)
  const animation = new KroCustomAnimation(context, marker, duration)
  const animator = animation.getAnimator()
  animator.setEasing(progress => KroEasing.backOut(progress, POP_OVERSHOOT))
  animator.addProp(
    KroAnimator.TYPE_MATRIX,
    marker,
    marker.getMatrix,
    marker.setMatrix,
    new KroMatrix(context),
  )
  marker.setMatrix(small)
  return animation
}
