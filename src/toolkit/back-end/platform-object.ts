import { KroObj } from '../core/obj.ts'
import type { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import type { KroCSSStyle } from '../display/css-style.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { PlatformObject } from '../display/platform-types.ts'
import type { KroClipPath } from '../draw/clip-path.ts'
import type { KroBaseDrawEffect } from '../draw/effects.ts'
import type { KroMatrix, KroPoint, KroRectangle } from '../draw/values.ts'
import { KroObjDimUtils } from './bounds.ts'

/** The state that every back end keeps of a display object. A back end overrides the setters of what it has to show. */
export abstract class KroPlatformObject extends KroObj implements PlatformObject {
  /** Makes the inside of a hollow shape invisible, while it still takes input. */
  static readonly HOLLOW_ALPHA = 0.001

  declare _id: string | undefined
  declare _obj: KroDisplayable
  declare _bVisible: boolean
  declare _pixelHinting: boolean
  declare _cursor: string | undefined
  declare _bMouseEnabled: boolean
  declare _alpha: number
  declare _matrix: KroMatrix | undefined
  declare _cssStyle: KroCSSStyle | undefined
  declare _clipPath: KroClipPath | undefined

  /** Shapes take their geometry before the id. */
  _Init(id?: any, ..._args: any[]): void {
    this._id = id || undefined
  }

  abstract applyDrawEffects(effects: KroBaseDrawEffect[] | undefined): void
  abstract addListener(type: string, capture: boolean): void
  abstract removeListener(type: string, capture: boolean): void
  abstract dispatchDisplayableEvent(type: string, param?: string): void
  abstract createCopy(): KroContainer | undefined

  getObj(): KroDisplayable {
    return this._obj
  }

  setObj(obj: KroDisplayable): void {
    this._obj = obj
  }

  getParent(): KroContainer | undefined {
    return this._obj.getParent()
  }

  setParent(parent: KroContainer | undefined): void {
    this._obj.setParent(parent)
  }

  getId(): string | undefined {
    return this._id
  }

  setId(id: string | undefined): void {
    this._id = id || undefined
  }

  getVisible(): boolean {
    return this._bVisible
  }

  setVisible(visible: boolean): void {
    this._bVisible = visible
  }

  getPixelHinting(): boolean {
    return this._pixelHinting
  }

  setPixelHinting(on: boolean): void {
    this._pixelHinting = on
  }

  getCursor(): string | undefined {
    return this._cursor
  }

  setCursor(cursor: string | undefined): void {
    this._cursor = cursor
  }

  isMouseEnabled(): boolean {
    return this._bMouseEnabled
  }

  setMouseEnabled(enabled: boolean): void {
    this._bMouseEnabled = enabled
  }

  getAlpha(): number {
    return this._alpha
  }

  setAlpha(alpha: number): void {
    this._alpha = alpha < 0.00001 ? 0 : alpha
  }

  getCSSStyle(): KroCSSStyle | undefined {
    return this._cssStyle
  }

  setCSSStyle(style: KroCSSStyle | undefined): void {
    this._cssStyle = style
  }

  setMatrix(matrix: KroMatrix | undefined): void {
    this._matrix = matrix
  }

  getClipPath(): KroClipPath | undefined {
    return this._clipPath
  }

  setClipPath(clipPath: KroClipPath | undefined): void {
    this._clipPath = clipPath
  }

  getDimensions(): KroRectangle {
    return KroObjDimUtils.getDimensions(this)
  }

  localToStage(point: KroPoint): KroPoint {
    return this._obj.getPathToStage().reduce((p, obj) => obj.getMatrix().transformPoint(p), point)
  }

  stageToLocal(point: KroPoint): KroPoint {
    return this._obj.getPathToStage().reduceRight((p, obj) => {
      const inverse = obj.getMatrix().clone()
      inverse.invert()
      return inverse.transformPoint(p)
    }, point)
  }

  _getContext(): KroContext {
    return this._obj.getContext()
  }
}
KroObj.createSubclass(KroPlatformObject, KroObj, 'KroPlatformObject')

// Defaults that most objects never change. Setting them on each of thousands of objects would take time.
Object.assign(KroPlatformObject.prototype, {
  _bVisible: true,
  _pixelHinting: false,
  _bMouseEnabled: true,
  _alpha: 1,
})
