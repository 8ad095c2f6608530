import { KroObj } from '../core/obj.ts'
import type { KroClipPath } from '../draw/clip-path.ts'
import type { KroBaseDrawEffect } from '../draw/effects.ts'
import { KroPolygonUtils } from '../draw/path.ts'
import { KroMatrix, KroPoint, type KroRectangle, type MatrixParts } from '../draw/values.ts'
import type { Association } from '../interaction/event-manager/core.ts'
import type { KroContainer } from './container.ts'
import type { KroContext } from './context.ts'
import type { KroCSSStyle } from './css-style.ts'
import type { PlatformObject } from './platform-types.ts'

export type Listener = (event: any) => void

interface Registration {
  listener: Listener
  obj: unknown
}

/**
 * The base of everything that is drawn. The platform object draws, measures and stores the appearance. This class
 * stores what the toolkit itself needs: the parent, the transform, the draw effects and the listeners. Each `Init`
 * creates the platform object of its class unless there already is one, and then calls the `Init` of its base class.
 *
 * All display objects derive from this class through `KroContainer`, so each of them can have children.
 */
export abstract class KroDisplayable extends KroObj {
  declare _impl: PlatformObject
  declare _context: KroContext
  declare _parent: KroContainer | undefined
  /** The listeners by event type and phase. */
  declare _listenerObj: Map<string, Registration[]> | undefined
  /** The logical objects that this object represents. Only event managers use them. */
  declare _logicalObjects: Association[] | undefined
  /** Locked while this object uses it, as are the effects. */
  declare _matrix: KroMatrix | undefined
  /** The parts that the matrix was built from, if they were set one by one. */
  declare _matrixParts: MatrixParts | undefined
  declare _drawEffects: KroBaseDrawEffect[] | undefined
  /** The cached box, for code that measures the object only once. */
  declare _dim: KroRectangle | undefined

  /** Components are initialised again for new options. They keep their place in the tree, but lose their listeners. */
  Init(context: KroContext): void {
    this._impl.setObj(this)
    this._context = context
    if (this._listenerObj) this._listenerObj = undefined
    if (this._logicalObjects) this._logicalObjects = undefined
  }

  abstract getNumChildren(): number
  abstract _getChildren(): KroDisplayable[] | undefined
  /** Returns a static copy of what is currently shown. */
  abstract createCopy(): KroContainer

  getImpl(): PlatformObject {
    return this._impl
  }

  setImpl(impl: PlatformObject): void {
    this._impl = impl
  }

  getContext(): KroContext {
    return this._context
  }

  getParent(): KroContainer | undefined {
    return this._parent
  }

  /** Called only by containers. */
  setParent(parent: KroContainer | undefined): void {
    this._parent = parent
  }

  /** Returns this object and its ancestors, up to the stage or, if it is detached, to the topmost ancestor. */
  getPathToStage(): KroDisplayable[] {
    const path: KroDisplayable[] = []
    for (let obj: KroDisplayable | undefined = this; obj; obj = obj.getParent()) path.push(obj)
    return path
  }

  isOnStage(): boolean {
    return this.getPathToStage().at(-1) === this._context.getStage()
  }

  /** Whether the object has been removed since it was touched, or is leaving with its drawing. */
  _isGone(): boolean {
    return !this.isOnStage() || this.getPathToStage().some(obj => !obj.isMouseEnabled())
  }

  getId(): string | undefined {
    return this._impl.getId()
  }

  setId(id: string | undefined): void {
    this._impl.setId(id)
  }

  getVisible(): boolean {
    return this._impl.getVisible()
  }

  setVisible(visible: boolean): void {
    this._impl.setVisible(visible)
  }

  getAlpha(): number {
    return this._impl.getAlpha()
  }

  setAlpha(alpha: number): void {
    this._impl.setAlpha(alpha)
  }

  getPixelHinting(): boolean {
    return this._impl.getPixelHinting()
  }

  setPixelHinting(on: boolean): void {
    this._impl.setPixelHinting(on)
  }

  getClipPath(): KroClipPath | undefined {
    return this._impl.getClipPath()
  }

  setClipPath(clipPath: KroClipPath | undefined): void {
    this._impl.setClipPath(clipPath)
  }

  getCSSStyle(): KroCSSStyle | undefined {
    return this._impl.getCSSStyle()
  }

  setCSSStyle(style: KroCSSStyle | undefined): void {
    this._impl.setCSSStyle(style)
  }

  getCursor(): string | undefined {
    return this._impl.getCursor()
  }

  setCursor(cursor: string | undefined): void {
    this._impl.setCursor(cursor)
  }

  isMouseEnabled(): boolean {
    return this._impl.isMouseEnabled()
  }

  setMouseEnabled(enabled: boolean): void {
    this._impl.setMouseEnabled(enabled)
  }

  stageToLocal(point: KroPoint): KroPoint {
    return this._impl.stageToLocal(point)
  }

  localToStage(point: KroPoint): KroPoint {
    return this._impl.localToStage(point)
  }

  /** Returns the box of the object with its descendants, in its own coordinates or in those of the target. */
  getDimensions(target?: KroDisplayable): KroRectangle {
    const box = this._impl.getDimensions()
    if (!target || target === this) return box
    const { x, y, w, h } = box
    const corners = [
      new KroPoint(x, y),
      new KroPoint(x + w, y),
      new KroPoint(x, y + h),
      new KroPoint(x + w, y + h),
    ]
    return KroPolygonUtils.getDimensions(
      corners.flatMap(corner => {
        const point = target.stageToLocal(this.localToStage(corner))
        return [point.x, point.y]
      }),
    )
  }

  /** Simulates user input, for automation. */
  dispatchDisplayableEvent(type: string, param?: string): void {
    this._impl.dispatchDisplayableEvent(type, param)
  }

  addEventListener(type: string, listener: Listener, useCapture?: boolean, obj?: unknown): void {
    const key = listenerKey(type, useCapture)
    this._listenerObj ??= new Map()
    const registrations = this._listenerObj.get(key)
    if (registrations) registrations.push({ listener, obj })
    else this._listenerObj.set(key, [{ listener, obj }])
    this._impl.addListener(type, !!useCapture)
  }

  removeEventListener(type: string, listener: Listener, useCapture?: boolean, obj?: unknown): void {
    const registrations = this._listenerObj?.get(listenerKey(type, useCapture))
    if (!registrations) return
    const index = registrations.findIndex(entry => entry.listener === listener && entry.obj === obj)
    if (index >= 0) registrations.splice(index, 1)
    if (registrations.length === 0) this._impl.removeListener(type, !!useCapture)
  }

  /** Calls the listeners of the phase. Listeners that are removed meanwhile are skipped, and so are new ones. */
  FireListener(event: { type: string }, useCapture?: boolean): void {
    const registrations = this._listenerObj?.get(listenerKey(event.type, useCapture))
    for (const registration of registrations?.slice() ?? []) {
      if (registrations!.includes(registration)) registration.listener?.call(registration.obj, event)
    }
  }

  /** Returns the matrix, or a new identity that is not kept. To change the transform, set a changed copy. */
  getMatrix(): KroMatrix {
    return this._matrix ?? new KroMatrix(this._context)
  }

  /** Ignores a locked matrix, since it is already in use. Without a matrix there is no transform. */
  setMatrix(matrix?: KroMatrix): void {
    if (matrix?.isLocked()) return
    this._matrix?.__unlock()
    this._matrix = matrix
    this._matrixParts = undefined
    matrix?.__lock()
    this._impl.setMatrix(matrix)
  }

  getTranslateX(): number {
    return this._getMatrixParts()[TRANSLATE_X]
  }

  setTranslateX(tx: number): void {
    this._setMatrixPart(TRANSLATE_X, tx)
  }

  getTranslateY(): number {
    return this._getMatrixParts()[TRANSLATE_Y]
  }

  setTranslateY(ty: number): void {
    this._setMatrixPart(TRANSLATE_Y, ty)
  }

  getScaleX(): number {
    return this._getMatrixParts()[SCALE_X]
  }

  setScaleX(sx: number): void {
    this._setMatrixPart(SCALE_X, sx)
  }

  getScaleY(): number {
    return this._getMatrixParts()[SCALE_Y]
  }

  setScaleY(sy: number): void {
    this._setMatrixPart(SCALE_Y, sy)
  }

  /** In radians, clockwise on the screen. */
  getRotation(): number {
    return this._getMatrixParts()[ROTATION]
  }

  setRotation(rads: number): void {
    this._setMatrixPart(ROTATION, rads)
  }

  /**
   * Returns the parts as they were set, because a matrix does not distinguish mirroring from rotation, and loses the
   * rotation at a scale of 0.
   */
  _getMatrixParts(): MatrixParts {
    if (!this._matrix) return [0, 0, 0, 0, 1, 1]
    return this._matrixParts ?? this._matrix._decompose() ?? partsOfFlatMatrix(this._matrix)
  }

  _setMatrixPart(index: number, value: number): void {
    const former = this._getMatrixParts()
    if (former[index] === value) return
    const parts = former.with(index, value) as MatrixParts
    const matrix = new KroMatrix(this._context)
    matrix._recompose(parts)
    this.setMatrix(matrix)
    this._matrixParts = parts
  }

  getNumDrawEffects(): number {
    return this._drawEffects?.length ?? 0
  }

  getDrawEffectAt(index: number): KroBaseDrawEffect | undefined {
    return this._drawEffects?.[index]
  }

  getDrawEffectIndex(effect: KroBaseDrawEffect): number {
    return this._drawEffects?.indexOf(effect) ?? -1
  }

  addDrawEffect(effect: KroBaseDrawEffect): void {
    this.addDrawEffectAt(effect, this.getNumDrawEffects())
  }

  /** Ignores a locked effect, since it is already in use. A negative index counts from the end. */
  addDrawEffectAt(effect: KroBaseDrawEffect, index: number): void {
    if (effect.isLocked()) return
    effect.__lock()
    this._drawEffects ??= []
    this._drawEffects.splice(index, 0, effect)
    this.applyDrawEffects()
  }

  removeDrawEffect(effect: KroBaseDrawEffect): void {
    this.removeDrawEffectAt(this.getDrawEffectIndex(effect))
  }

  removeDrawEffectAt(index: number): void {
    const effect = this.getDrawEffectAt(index)
    if (!effect) return
    effect.__unlock()
    this._drawEffects!.splice(index, 1)
    this.applyDrawEffects()
  }

  removeAllDrawEffects(): void {
    if (!this._drawEffects) return
    for (const effect of this._drawEffects) effect.__unlock()
    this._drawEffects = undefined
    this.applyDrawEffects()
  }

  applyDrawEffects(): void {
    this._impl.applyDrawEffects(this._drawEffects)
  }

  removeFromParent(): void {
    this.getParent()?.removeChild(this)
  }

  /** Destroys the object before a re-render. Removing it first is faster, since the browser follows no more changes. */
  discard(): void {
    this.removeFromParent()
    this.destroy()
  }

  /** Releases listeners, effects and the clip path. The object stays in its parent. */
  destroy(): void {
    this._listenerObj = undefined
    // All at once: the back end may measure the object whenever the effects change, which fails for detached objects.
    this.removeAllDrawEffects()
    this.setClipPath(undefined)
  }
}
KroObj.createSubclass(KroDisplayable, KroObj, 'KroDisplayable')

const [TRANSLATE_X, TRANSLATE_Y, ROTATION, SCALE_X, SCALE_Y] = [0, 1, 2, 4, 5] as const

function listenerKey(type: string, useCapture?: boolean): string {
  return `${type}_${!!useCapture}`
}

/** Returns the parts of a matrix with a scale of 0. The rotation is taken from the other axis. */
function partsOfFlatMatrix(matrix: KroMatrix): MatrixParts {
  const scaleX = Math.hypot(matrix.getA(), matrix.getC())
  const scaleY = scaleX ? 0 : Math.hypot(matrix.getB(), matrix.getD())
  const rotation = scaleX
    ? Math.atan2(matrix.getC(), matrix.getA())
    : Math.atan2(-matrix.getB(), matrix.getD())
  return [matrix.getTx(), matrix.getTy(), rotation, 0, scaleX, scaleY]
}
