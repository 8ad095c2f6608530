import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroPoint, KroRectangle } from '../../draw/values.ts'
import { type Animated, KroBaseAnimation, type Timing } from '../animation.ts'
import { KroParallelPlayable, KroSequentialPlayable } from '../playable.ts'
import { KroAnimConveyorIn, KroAnimConveyorOut } from './conveyor.ts'
import { KroAnimFadeIn, KroAnimFadeOut, KroAnimScaleFadeIn, KroAnimScaleFadeOut } from './fade.ts'
import { KroAnimCubeIn, KroAnimCubeOut, KroAnimFlipIn, KroAnimFlipOut } from './flip.ts'
import { KroAnimMoveBy, KroAnimPopIn, KroAnimPopOut } from './transform.ts'

// Effects that replace one set of objects with another. Each consists of two effects with the given duration, and the
// second one may start a part of that duration later.

type Replace = [context?: KroContext, outObjs?: Animated, inObjs?: Animated]

const DURATION = 0.5

type ConveyorArgs = [...Replace, outDir?: number, inDir?: number, ...Timing]

export class KroCombinedAnimConveyor extends KroParallelPlayable {
  constructor(...args: ConveyorArgs) {
    super()
    if (new.target === KroCombinedAnimConveyor) this.Init(...args)
  }

  override Init(...[context, outObjs, inObjs, outDir, inDir, duration, delay = 0]: ConveyorArgs): void {
    const each = duration || DURATION
    super.Init(context, [
      new KroAnimConveyorOut(context, outObjs, outDir, each, delay),
      new KroAnimConveyorIn(context, inObjs, inDir, each, delay + each / 3),
    ])
  }
}
KroObj.createSubclass(KroCombinedAnimConveyor, KroParallelPlayable, 'KroCombinedAnimConveyor')

type TurnArgs = [...Replace, axis?: number, rotationDir?: number, ...Timing]

export class KroCombinedAnimCube extends KroParallelPlayable {
  constructor(...args: TurnArgs) {
    super()
    if (new.target === KroCombinedAnimCube) this.Init(...args)
  }

  override Init(...[context, outObjs, inObjs, ...turn]: TurnArgs): void {
    super.Init(context, [
      new KroAnimCubeOut(context, outObjs, ...turn),
      new KroAnimCubeIn(context, inObjs, ...turn),
    ])
  }
}
KroObj.createSubclass(KroCombinedAnimCube, KroParallelPlayable, 'KroCombinedAnimCube')

/** The new objects appear when the old ones are edge-on. */
export class KroCombinedAnimFlip extends KroSequentialPlayable {
  constructor(...args: TurnArgs) {
    super()
    if (new.target === KroCombinedAnimFlip) this.Init(...args)
  }

  override Init(...[context, outObjs, inObjs, ...turn]: TurnArgs): void {
    const flipOut = new KroAnimFlipOut(context, outObjs, ...turn)
    const flipIn = new KroAnimFlipIn(context, inObjs, ...turn)
    flipOut.setEasing(KroBaseAnimation.EASING_CUBIC_IN)
    flipIn.setEasing(KroBaseAnimation.EASING_CUBIC_OUT)
    flipIn.SetObjectsVisible(false)
    super.Init(context, [flipOut, flipIn])
  }
}
KroObj.createSubclass(KroCombinedAnimFlip, KroSequentialPlayable, 'KroCombinedAnimFlip')

type FadeArgs = [...Replace, ...Timing]

export class KroCombinedAnimFade extends KroParallelPlayable {
  constructor(...args: FadeArgs) {
    super()
    if (new.target === KroCombinedAnimFade) this.Init(...args)
  }

  override Init(...[context, outObjs, inObjs, duration, delay = 0]: FadeArgs): void {
    const each = duration || DURATION
    super.Init(context, [
      new KroAnimFadeOut(context, outObjs, each, delay),
      new KroAnimFadeIn(context, inObjs, each, delay + each / 2),
    ])
  }
}
KroObj.createSubclass(KroCombinedAnimFade, KroParallelPlayable, 'KroCombinedAnimFade')

type ScaleFadeArgs = [
  ...Replace,
  boundsRect?: KroRectangle,
  outDirection?: number,
  inDirection?: number,
  minScale?: number,
  ...Timing,
]

export class KroCombinedAnimScaleFade extends KroParallelPlayable {
  constructor(...args: ScaleFadeArgs) {
    super()
    if (new.target === KroCombinedAnimScaleFade) this.Init(...args)
  }

  override Init(...args: ScaleFadeArgs): void {
    const [context, outObjs, inObjs, boundsRect, outDirection, inDirection, minScale, duration, delay = 0] =
      args
    const each = duration || DURATION
    super.Init(context, [
      new KroAnimScaleFadeOut(context, outObjs, boundsRect, outDirection, minScale, each, delay),
      new KroAnimScaleFadeIn(context, inObjs, boundsRect, inDirection, minScale, each, delay + 0.3 * each),
    ])
  }
}
KroObj.createSubclass(KroCombinedAnimScaleFade, KroParallelPlayable, 'KroCombinedAnimScaleFade')

type Offsets = KroPoint | KroPoint[]
type MoveArgs = [...Replace, outOffsets?: Offsets, inOffsets?: Offsets, ...Timing]

export class KroCombinedAnimMoveBy extends KroParallelPlayable {
  constructor(...args: MoveArgs) {
    super()
    if (new.target === KroCombinedAnimMoveBy) this.Init(...args)
  }

  override Init(...[context, outObjs, inObjs, outOffsets, inOffsets, ...timing]: MoveArgs): void {
    super.Init(context, [
      new KroAnimMoveBy(context, outObjs, outOffsets, ...timing),
      new KroAnimMoveBy(context, inObjs, inOffsets, ...timing),
    ])
  }
}
KroObj.createSubclass(KroCombinedAnimMoveBy, KroParallelPlayable, 'KroCombinedAnimMoveBy')

// Effects that pop many objects in or out, each at a random moment within a total time.

type PopArgs = [
  context?: KroContext,
  objs?: Animated,
  center?: boolean,
  popDuration?: number,
  totalDuration?: number,
  delay?: number,
]

export class KroCombinedAnimPopIn extends KroParallelPlayable {
  constructor(...args: PopArgs) {
    super()
    if (new.target === KroCombinedAnimPopIn) this.Init(...args)
  }

  override Init(...args: PopArgs): void {
    super.Init(args[0], popEach(KroAnimPopIn, ...args))
  }
}
KroObj.createSubclass(KroCombinedAnimPopIn, KroParallelPlayable, 'KroCombinedAnimPopIn')

export class KroCombinedAnimPopOut extends KroParallelPlayable {
  constructor(...args: PopArgs) {
    super()
    if (new.target === KroCombinedAnimPopOut) this.Init(...args)
  }

  override Init(...args: PopArgs): void {
    super.Init(args[0], popEach(KroAnimPopOut, ...args))
  }
}
KroObj.createSubclass(KroCombinedAnimPopOut, KroParallelPlayable, 'KroCombinedAnimPopOut')

function popEach(
  Pop: typeof KroAnimPopIn | typeof KroAnimPopOut,
  ...[context, objs, center, popDuration = DURATION, totalDuration = popDuration, delay = 0]: PopArgs
): (KroAnimPopIn | KroAnimPopOut)[] {
  const latest = totalDuration - popDuration
  return [objs].flat().map(obj => {
    return new Pop(context, obj, center, popDuration, delay + Math.random() * latest)
  })
}
