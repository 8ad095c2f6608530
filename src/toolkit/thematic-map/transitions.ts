import {
  KroBlackBoxAnimationHandler,
  type KroDisplayable,
  KroParallelPlayable,
  type KroPlayable,
  KroRectangle,
} from '#toolkit'
import type { KroPanZoomCanvas } from './pan-zoom/pan-zoom-canvas.ts'
import type { Size } from './placement.ts'

/** What enters, and what leaves for it. */
type Exchange = [entering: KroDisplayable[], leaving: KroDisplayable[] | undefined]

/** Undefined without the name of a transition. What grows with the map comes first, then what keeps its size. */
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
