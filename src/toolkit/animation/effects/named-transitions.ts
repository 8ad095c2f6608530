import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroPoint, type KroRectangle } from '../../draw/values.ts'
import { type Animated, KroBaseAnimation } from '../animation.ts'
import type { KroPlayable } from '../playable.ts'
import * as combined from './combined.ts'
import { KroAnimConveyorIn } from './conveyor.ts'
import { KroAnimFadeIn, KroAnimScaleFadeIn } from './fade.ts'
import { KroAnimCubeIn, KroAnimFlipIn } from './flip.ts'
import { KroAnimMoveBy } from './transform.ts'

const { DIR_C, DIR_E, DIR_NE, DIR_NW, DIR_SE, DIR_SW, DIR_W } = KroBaseAnimation
const { AXIS_Y, ROT_DIR_CLOCKWISE, ROT_DIR_COUNTERCLOCKWISE } = KroBaseAnimation
const MIN_SCALE = 0.5

type Replacement = [
  context: KroContext | undefined,
  outObjects: Animated,
  inObjects: Animated,
  bounds: KroRectangle,
  duration?: number,
]
type Entrance = [context: KroContext | undefined, objects: Animated, bounds: KroRectangle, duration?: number]

/** A transition shows new objects, either alone or in place of old ones. */
interface Transition {
  enter(...args: Entrance): KroPlayable
  replace(...args: Replacement): KroPlayable
}

function fade(): Transition {
  return {
    enter: (context, objects, _bounds, duration) => new KroAnimFadeIn(context, objects, duration),
    replace: (context, outObjects, inObjects, _bounds, duration) =>
      new combined.KroCombinedAnimFade(context, outObjects, inObjects, duration),
  }
}

function conveyor(from: number, to: number): Transition {
  return {
    enter: (context, objects, _bounds, duration) => new KroAnimConveyorIn(context, objects, from, duration),
    replace: (context, outObjects, inObjects, _bounds, duration) =>
      new combined.KroCombinedAnimConveyor(context, outObjects, inObjects, to, from, duration),
  }
}

function cube(rotation: number): Transition {
  return {
    enter: (context, objects, _bounds, duration) =>
      new KroAnimCubeIn(context, objects, AXIS_Y, rotation, duration),
    replace: (context, outObjects, inObjects, _bounds, duration) =>
      new combined.KroCombinedAnimCube(context, outObjects, inObjects, AXIS_Y, rotation, duration),
  }
}

function flip(rotation: number): Transition {
  return {
    enter: (context, objects, _bounds, duration) =>
      new KroAnimFlipIn(context, objects, AXIS_Y, rotation, duration),
    replace: (context, outObjects, inObjects, _bounds, duration) =>
      new combined.KroCombinedAnimFlip(context, outObjects, inObjects, AXIS_Y, rotation, duration),
  }
}

/** Scales the objects between full and half size, at a compass point of the bounds. */
function scale(from: number, to: number): Transition {
  return {
    enter: (context, objects, bounds, duration) =>
      new KroAnimScaleFadeIn(context, objects, bounds, from, MIN_SCALE, duration),
    replace: (context, outObjects, inObjects, bounds, duration) => {
      const how = [bounds, to, from, MIN_SCALE, duration] as const
      return new combined.KroCombinedAnimScaleFade(context, outObjects, inObjects, ...how)
    },
  }
}

/** The new objects are beside their final position until the transition plays. */
function slide(way: 1 | -1): Transition {
  const putBeside = (objects: Animated, { w }: KroRectangle): KroPoint => {
    KroBlackBoxAnimationHandler._offsetObjects(objects, -way * w, 0)
    return new KroPoint(way * w, 0)
  }
  return {
    enter: (context, objects, bounds, duration) =>
      new KroAnimMoveBy(context, objects, putBeside(objects, bounds), duration),
    replace: (context, outObjects, inObjects, bounds, duration) => {
      const offset = putBeside(inObjects, bounds)
      return new combined.KroCombinedAnimMoveBy(context, outObjects, inObjects, offset, offset, duration)
    },
  }
}

/** Transitions of whole drawings, regardless of their content. The names are those used in options. */
export const KroBlackBoxAnimationHandler = {
  ALPHA_FADE: 'alphaFade',
  CONVEYOR_FROM_RIGHT: 'conveyorFromRight',
  CONVEYOR_FROM_LEFT: 'conveyorFromLeft',
  CUBE_TO_RIGHT: 'cubeToRight',
  CUBE_TO_LEFT: 'cubeToLeft',
  FLIP_RIGHT: 'flipRight',
  FLIP_LEFT: 'flipLeft',
  TRANSITION_TO_RIGHT: 'transitionToRight',
  TRANSITION_TO_LEFT: 'transitionToLeft',
  SLIDE_TO_RIGHT: 'slideToRight',
  SLIDE_TO_LEFT: 'slideToLeft',
  ZOOM: 'zoom',

  isSupported(name: string): boolean {
    return TRANSITIONS.has(name)
  },

  /** Returns undefined for an unknown name. */
  getInAnimation(
    context: KroContext | undefined,
    name: string,
    ...what: [objects: Animated, bounds: KroRectangle, duration?: number]
  ): KroPlayable | undefined {
    return TRANSITIONS.get(name)?.enter(context, ...what)
  },

  /** The old objects must be kept until the animation has ended. */
  getCombinedAnimation(
    context: KroContext | undefined,
    name: string,
    ...what: [outObjects: Animated, inObjects: Animated, bounds: KroRectangle, duration?: number]
  ): KroPlayable | undefined {
    return TRANSITIONS.get(name)?.replace(context, ...what)
  },

  /** Returns either of the two above. The first drawing has no old objects to replace. */
  getTransition(
    context: KroContext | undefined,
    name: string,
    outObjects: Animated,
    ...what: [inObjects: Animated, bounds: KroRectangle, duration?: number]
  ): KroPlayable | undefined {
    return outObjects
      ? KroBlackBoxAnimationHandler.getCombinedAnimation(context, name, outObjects, ...what)
      : KroBlackBoxAnimationHandler.getInAnimation(context, name, ...what)
  },

  _offsetObjects(objects: Animated, dx: number, dy: number): void {
    for (const obj of [objects].flat(Number.POSITIVE_INFINITY) as (KroDisplayable | undefined)[]) {
      obj?.setTranslateX(obj.getTranslateX() + dx)
      obj?.setTranslateY(obj.getTranslateY() + dy)
    }
  },
}
KroObj.createSubclass(KroBlackBoxAnimationHandler, KroObj, 'KroBlackBoxAnimationHandler')

const TRANSITIONS = new Map<string, Transition>([
  ['alphaFade', fade()],
  ['conveyorFromRight', conveyor(DIR_E, DIR_W)],
  ['conveyorFromLeft', conveyor(DIR_W, DIR_E)],
  ['cubeToRight', cube(ROT_DIR_CLOCKWISE)],
  ['cubeToLeft', cube(ROT_DIR_COUNTERCLOCKWISE)],
  ['flipRight', flip(ROT_DIR_CLOCKWISE)],
  ['flipLeft', flip(ROT_DIR_COUNTERCLOCKWISE)],
  ['transitionToRight', scale(DIR_NW, DIR_SE)],
  ['transitionToLeft', scale(DIR_NE, DIR_SW)],
  ['slideToRight', slide(1)],
  ['slideToLeft', slide(-1)],
  ['zoom', scale(DIR_C, DIR_C)],
])
