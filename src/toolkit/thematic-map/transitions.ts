import {
  KroBlackBoxAnimationHandler,
  type KroDisplayable,
  KroParallelPlayable,
  type KroPlayable,
  KroRectangle,
} from '#toolkit'
import type { KroPanZoomCanvas } from './pan-zoom/pan-zoom-canvas.ts'
import type { Size } from './placement.ts'

/** The objects that enter, and those that leave. */
type Exchange = [entering: KroDisplayable[], leaving: KroDisplayable[] | undefined]

/**
 * Returns undefined if there is no transition of that name. The first exchange is of objects that are scaled with the
 * map, the second of those that keep their size.
 */
export function newTransition(
  canvas: KroPanZoomCanvas,
  { width, height }: Size,
  name: string | undefined,
  duration: number | undefined,
  [scaled, unscaled]: [Exchange, Exchange],
): KroPlayable | undefined {
  const { isSupported, getTransition } = KroBlackBoxAnimationHandler
  if (!name || !isSupported(name)) return undefined
  const context = canvas.getContext()
  const view = new KroRectangle(-canvas.getPanX(), -canvas.getPanY(), width, height)
  const animations = [[scaled, canvas.getViewport()] as const, [unscaled, view] as const].map(
    ([[entering, leaving], bounds]) => getTransition(context, name, leaving, entering, bounds, duration),
  )
  return new KroParallelPlayable(context, animations)
}
