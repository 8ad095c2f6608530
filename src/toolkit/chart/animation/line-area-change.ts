import {
  KroAnimator,
  type KroDataAnimationHandler,
  KroObj,
  KroPoint,
  KroPolygon,
  type KroPolyline,
} from '#toolkit'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { getPointGroups } from '../plot/runs.ts'
import { addDirectionPointer, getDirection } from './direction-pointer.ts'
import { pairPoints, placeVertices } from './point-pairs.ts'
import { KroDCAbstract } from './shape-change.ts'

const POINTER_OFFSET = 12

/**
 * Animates lines and areas to their new points. The point of a new group starts on the old line, and that of a removed
 * group ends on the new one.
 */
export class KroDCLineArea extends KroDCAbstract<KroPolyline | KroPolygon> {
  animateUpdate(handler: KroDataAnimationHandler, old: KroDCLineArea): void {
    const { former, chart } = this._change
    const [oldPoints, points] = [old._shape.getPoints(), this._shape.getPoints()]
    if (oldPoints.length === points.length && points.every((value, index) => value === oldPoints[index]))
      return
    const [oldGroups, groups] = [getPointGroups(old._shape), getPointGroups(this._shape)]
    const vertices = pairPoints(
      oldGroups.map(group => KroChartDataUtils.getGroup(former, group)),
      groups.map(group => KroChartDataUtils.getGroup(chart, group)),
    )
    const start = placeVertices(vertices, 'old', oldPoints)
    const end = placeVertices(vertices, 'new', points)
    const [shape, animation] = [this._shape, this._newAnimation()]
    const animator = animation.getAnimator()

    const isSameGroups = vertices.every(vertex => vertex.old !== undefined && vertex.new !== undefined)
    if (isSameGroups) {
      vertices.forEach((vertex, index) => {
        const direction = getDirection(
          this._change,
          [old._peer.getSeriesIndex(), oldGroups[vertex.old!]!],
          [this._peer.getSeriesIndex(), groups[vertex.new!]!],
        )
        if (!direction) return
        const placeIn = ([x, y]: number[]) =>
          new KroPoint(x, y! + (direction === 'up' ? -POINTER_OFFSET : POINTER_OFFSET))
        const [from, to] = [start, end].map(list => placeIn(list.slice(2 * index, 2 * index + 2)))
        addDirectionPointer(this._change, animator, direction, from!, to!)
      })
    }

    // The two points on the baseline that close an area.
    if (shape instanceof KroPolygon) {
      start.push(...oldPoints.slice(-4))
      end.push(...points.slice(-4))
    }
    animator.addProp(KroAnimator.TYPE_NUMBER_ARRAY, shape, shape.getPoints, shape.setPoints, end)
    shape.setPoints(start)
    animation.setOnEnd(() => shape.setPoints(points))
    handler.add(animation)
  }
}
KroObj.createSubclass(KroDCLineArea, KroDCAbstract, 'KroDCLineArea')
