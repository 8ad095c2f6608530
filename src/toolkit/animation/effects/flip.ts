import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroMatrix, KroRectangle } from '../../draw/values.ts'
import { type Animated, KroBaseAnimation, type Timing } from '../animation.ts'

const { AXIS_Y, ROT_DIR_CLOCKWISE, ROT_DIR_COUNTERCLOCKWISE } = KroBaseAnimation

type FlipArgs = [context?: KroContext, objects?: Animated, axis?: number, rotationDir?: number, ...Timing]

abstract class Flip extends KroBaseAnimation {
  declare _axis: number
  declare _rotationDir: number
  declare _isCube: boolean

  override Init(...[context, objects, axis, rotationDir, duration, delay]: FlipArgs): void {
    super.Init(context, objects, duration, delay)
    this._axis = axis!
    this._rotationDir = rotationDir!
    this._isCube = false
    this._restoresMatrices = true
  }
}

/** The objects turn to the front like playing cards, about their centre line. */
export class KroAnimFlipIn extends Flip {
  constructor(...args: FlipArgs) {
    super()
    if (new.target === KroAnimFlipIn) this.Init(...args)
  }

  override InitEndState(obj: KroDisplayable): void {
    this._animateMatrix(obj, obj.getMatrix().clone())
    if (this._isCube) this._animateNumber(obj, 'Alpha', 1)
  }

  override InitStartState(obj: KroDisplayable): void {
    const turn = this._rotationDir === ROT_DIR_COUNTERCLOCKWISE ? -1 : 1
    obj.setVisible(false)
    obj.setMatrix(edgeOn(obj, this._axis, turn, this._isCube))
    if (this._isCube) obj.setAlpha(0)
  }

  override InitializePlay(): void {
    this.SetObjectsVisible(true)
  }
}
KroObj.createSubclass(KroAnimFlipIn, KroBaseAnimation, 'KroAnimFlipIn')

/** At the end the objects are edge-on and hidden, which is where a flip in with the other direction starts. */
export class KroAnimFlipOut extends Flip {
  constructor(...args: FlipArgs) {
    super()
    if (new.target === KroAnimFlipOut) this.Init(...args)
  }

  override Init(...args: FlipArgs): void {
    super.Init(...args)
    this._hidesObjectsOnEnd = true
  }

  override InitEndState(obj: KroDisplayable): void {
    const turn = this._rotationDir === ROT_DIR_CLOCKWISE ? -1 : 1
    this._animateMatrix(obj, edgeOn(obj, this._axis, turn, this._isCube))
    if (this._isCube) this._animateNumber(obj, 'Alpha', 0)
  }
}
KroObj.createSubclass(KroAnimFlipOut, KroBaseAnimation, 'KroAnimFlipOut')

/** Like a flip, but the objects fade, and turn about an edge like the face of a cube. */
export class KroAnimCubeIn extends KroAnimFlipIn {
  constructor(...args: FlipArgs) {
    super()
    if (new.target === KroAnimCubeIn) this.Init(...args)
  }

  override Init(...args: FlipArgs): void {
    super.Init(...args)
    this._isCube = true
  }
}
KroObj.createSubclass(KroAnimCubeIn, KroAnimFlipIn, 'KroAnimCubeIn')

export class KroAnimCubeOut extends KroAnimFlipOut {
  constructor(...args: FlipArgs) {
    super()
    if (new.target === KroAnimCubeOut) this.Init(...args)
  }

  override Init(...args: FlipArgs): void {
    super.Init(...args)
    this._isCube = true
  }
}
KroObj.createSubclass(KroAnimCubeOut, KroAnimFlipOut, 'KroAnimCubeOut')

const TILT = Math.PI / 6

/** Returns the matrix that collapses an object onto its centre line or, for a cube, onto the edge it turns about. */
function edgeOn(obj: KroDisplayable, axis: number, turn: 1 | -1, isCube: boolean): KroMatrix {
  const { w, h } = obj.getDimensions() ?? new KroRectangle()
  const matrix = new KroMatrix(obj.getContext())
  const tilt = turn * TILT
  // The position of the line, as a share of the object's size.
  const firstEdge = (axis === AXIS_Y) === (turn === 1)
  const place = isCube ? (firstEdge ? 0 : 1) : 0.5
  const shift = -(1 - place) * Math.tan(tilt)
  if (axis === AXIS_Y) {
    matrix.skew(0, tilt)
    matrix.scale(0, 1)
    matrix.translate(place * w, shift * w)
  } else {
    matrix.skew(tilt, 0)
    matrix.scale(1, 0)
    matrix.translate(shift * h, place * h)
  }
  matrix.concat(obj.getMatrix())
  return matrix
}
