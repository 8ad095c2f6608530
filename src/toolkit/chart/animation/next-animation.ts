import { KroBlackBoxAnimationHandler, KroContainer, type KroPlayable, KroRectangle } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { Drawing } from '../drawing.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroAnimOnDC } from './on-data-change.ts'
import { KroAnimOnDisplay } from './on-display.ts'

export interface NextAnimation {
  animation?: KroPlayable
  /** Whether the old drawing stays until the animation ends. */
  showsBoth?: boolean
  /** Holds shapes that are shown only during the animation. */
  passing?: KroContainer
}

/**
 * Returns the animation from the former drawing, if there is one, to the new one. After the first, only new data move.
 */
export function nextAnimation(chart: KroChartImpl, drawing: Drawing, former?: Drawing): NextAnimation {
  const context = chart.getContext()
  const duration = KroChartStyleUtils.getAnimationDuration(chart)
  const bounds = new KroRectangle(0, 0, chart.Width, chart.Height)
  if (!former) {
    const type = KroChartStyleUtils.getAnimationOnDisplay(chart)
    if (type === 'none') return {}
    const transition = KroBlackBoxAnimationHandler.getInAnimation(
      context,
      type,
      drawing.container,
      bounds,
      duration,
    )
    return { animation: transition ?? KroAnimOnDisplay.createAnimation(chart, drawing, duration) }
  }

  const type = KroChartStyleUtils.getAnimationOnDataChange(chart)
  if (type === 'none' || former.getData() === drawing.getData()) return {}
  const transition = KroBlackBoxAnimationHandler.getCombinedAnimation(
    context,
    type,
    former.container,
    drawing.container,
    bounds,
    duration,
  )
  if (transition) return { animation: transition, showsBoth: true }
  const passing = new KroContainer(context, 'DelTainer')
  passing.setMouseEnabled(false)
  return { animation: KroAnimOnDC.createAnimation(former, chart, drawing, duration, passing), passing }
}
