import type { KroDisplayable } from '#toolkit'

/** Moves a shape among its neighbours until so many are above it. */
export function moveBelowTop(shape: KroDisplayable, countAbove: number): void {
  const parent = shape.getParent()
  const place = (parent?.getNumChildren() ?? 0) - countAbove - 1
  // The browser takes no press and release for a click when the element moved meanwhile.
  if (place >= 0 && parent!.getChildAt(place) !== shape) parent!.addChildAt(shape, place)
}
