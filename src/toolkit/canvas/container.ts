import {
  type KroBaseDrawEffect,
  KroCanvasUtils,
  type KroContainer,
  KroObj,
  KroPlatformObject,
  KroShadow,
  type PlatformContainer,
} from '#toolkit'
import { KroCanvasDrawUtils } from './draw-utils.ts'

/**
 * Base class of everything painted on a canvas. Changes do not show by themselves: the context repaints the whole
 * drawing on request. A canvas takes no input, so listeners are ignored.
 */
export class KroCanvasContainer extends KroPlatformObject implements PlatformContainer {
  declare _shadow: KroShadow | undefined

  constructor(id?: string) {
    super()
    if (new.target === KroCanvasContainer) this._Init(id)
  }

  /** Applies the last shadow. Other effects are not supported. */
  applyDrawEffects(effects: KroBaseDrawEffect[] | undefined): void {
    this._shadow = effects?.findLast(effect => effect instanceof KroShadow)
  }

  addListener(_type: string, _capture: boolean): void {}
  removeListener(_type: string, _capture: boolean): void {}
  dispatchDisplayableEvent(_type: string, _param?: string): void {}

  createCopy(): KroContainer | undefined {
    return undefined
  }

  // The children are read from the display object.
  addChild(): void {}
  addChildAt(): void {}
  removeChild(): void {}
  swap(): void {}

  /** Paints the object and its children. Of the state of the surface, only paints and line styles change. */
  Render(surface: CanvasRenderingContext2D): void {
    if (!this._bVisible || this._alpha === 0) return
    if (this._alpha === 1 && !this._matrix && !this._clipPath && !this._shadow) {
      this.RenderSelf(surface)
      this.RenderChildren(surface)
      return
    }
    surface.save()
    surface.globalAlpha *= this._alpha
    if (this._clipPath) KroCanvasDrawUtils.applyClipRegion(surface, this._clipPath)
    // A translucent group is painted as one picture, so that its parts do not show through each other.
    const hasParts = !!this._shadow || this._obj.getNumChildren() > 0
    if (this._alpha < 1 && hasParts) paintApart(surface, layer => this._renderWhole(layer))
    else this._renderWhole(surface)
    surface.restore()
  }

  _renderWhole(surface: CanvasRenderingContext2D): void {
    if (this._shadow && !this._shadow._bInner) KroCanvasDrawUtils.applyShadow(surface, this._shadow)
    if (this._matrix) surface.transform(...this._matrix._toList())
    this.RenderSelf(surface)
    this.RenderChildren(surface)
  }

  RenderSelf(_surface: CanvasRenderingContext2D): void {}

  /**
   * If the children cast a common shadow, they are painted as one picture, so that no shadow falls on another child.
   */
  RenderChildren(surface: CanvasRenderingContext2D): void {
    if (this._shadow) paintApart(surface, layer => this._paintChildren(layer))
    else this._paintChildren(surface)
  }

  _paintChildren(surface: CanvasRenderingContext2D): void {
    for (const child of this._obj._getChildren() ?? []) {
      ;(child.getImpl() as unknown as KroCanvasContainer).Render(surface)
    }
  }
}
KroObj.createSubclass(KroCanvasContainer, KroPlatformObject, 'KroCanvasContainer')

/** Paints on a separate canvas, then draws that on the surface as one picture. */
function paintApart(
  surface: CanvasRenderingContext2D,
  paint: (layer: CanvasRenderingContext2D) => void,
): void {
  const { width, height } = surface.canvas
  const layer = KroCanvasUtils.createCanvasDocument(width, height).getContext('2d')!
  layer.setTransform(surface.getTransform())
  paint(layer)
  surface.resetTransform()
  surface.drawImage(layer.canvas, 0, 0)
}

export class KroCanvasStage extends KroCanvasContainer {
  declare _canvasRoot: HTMLCanvasElement

  constructor(root?: HTMLCanvasElement, id?: string) {
    super()
    if (new.target === KroCanvasStage) this._Init(root, id)
  }

  override _Init(root: any, id?: any): void {
    super._Init(id)
    this._canvasRoot = root
  }

  getCanvasRoot(): HTMLCanvasElement {
    return this._canvasRoot
  }

  /** Repaints the whole drawing. Setting the width of a canvas clears it. */
  render(): void {
    const { width, height } = this._canvasRoot
    this._canvasRoot.width = width
    if (width && height) this.Render(this._canvasRoot.getContext('2d')!)
  }
}
KroObj.createSubclass(KroCanvasStage, KroCanvasContainer, 'KroCanvasStage')
