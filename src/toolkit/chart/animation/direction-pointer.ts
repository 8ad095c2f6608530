import { KroAnimator, KroPath, type KroPoint, KroSolidFill } from '#toolkit'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import type { DataChange } from './shape-change.ts'

export type Direction = 'up' | 'down'

/** The indexes of a data item: its series and its group. */
type Item = [seriesIndex: number, groupIndex: number]

/** Returns whether the value has risen or fallen. Undefined if it is the same, or if the chart shows no indicators. */
export function getDirection({ former, chart }: DataChange, old: Item, item: Item): Direction | undefined {
  if (KroChartStyleUtils.getAnimationIndicators(chart) === 'none') return undefined
  const from = KroChartDataUtils.getValue(former, ...old) ?? 0
  const to = KroChartDataUtils.getValue(chart, ...item) ?? 0
  if (from === to) return undefined
  return from < to ? 'up' : 'down'
}

/**
 * Adds a small triangle that moves along with the animated shape. Its positions are those of the middle of its base.
 */
export function addDirectionPointer(
  { chart, passing }: DataChange,
  animator: KroAnimator,
  direction: Direction,
  from: KroPoint,
  to: KroPoint,
): void {
  const pointer = new KroPath(chart.getContext(), direction === 'up' ? 'M-5,0L5,0L0,-7Z' : 'M-5,0L5,0L0,7Z')
  const { getAnimationUpColor, getAnimationDownColor } = KroChartStyleUtils
  pointer.setFill(
    new KroSolidFill(direction === 'up' ? getAnimationUpColor(chart) : getAnimationDownColor(chart)),
  )
  pointer.setTranslateX(from.x)
  pointer.setTranslateY(from.y)
  animator.addProp(KroAnimator.TYPE_NUMBER, pointer, pointer.getTranslateX, pointer.setTranslateX, to.x)
  animator.addProp(KroAnimator.TYPE_NUMBER, pointer, pointer.getTranslateY, pointer.setTranslateY, to.y)
  passing.addChild(pointer)
}
