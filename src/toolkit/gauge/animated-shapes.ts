import {
  type Easing,
  KroAnimator,
  type KroContext,
  KroCustomAnimation,
  type KroDisplayable,
  KroEasing,
  KroParallelPlayable,
  type KroPlayable,
} from '#toolkit'

/** A shape that is defined by a few numbers, such as the ends of a bar. */
export interface AnimatedShape extends KroDisplayable {
  getAnimationParams(): number[]
  setAnimationParams(params: number[]): void
}

export interface ShapeMove {
  shape: AnimatedShape
  from: number[]
}

/** Moves each shape to where it starts, and animates it back to where it was. */
export function moveShapes(
  context: KroContext,
  moves: ShapeMove[],
  duration: number,
  easing?: Easing,
): KroPlayable | undefined {
  if (!moves.length) return undefined
  const animations = moves.map(({ shape, from }) => {
    const to = shape.getAnimationParams()
    shape.setAnimationParams(from)
    const animation = new KroCustomAnimation(context, shape, duration)
    const animator = animation.getAnimator()
    if (easing) animator.setEasing(easing)
    const { getAnimationParams, setAnimationParams } = shape
    animator.addProp(KroAnimator.TYPE_NUMBER_ARRAY, shape, getAnimationParams, setAnimationParams, to)
    return animation
  })
  return new KroParallelPlayable(context, animations)
}

/** Slightly overshoots the value, and settles. */
export const swing: Easing = progress => KroEasing.backOut(progress, 0.7)
