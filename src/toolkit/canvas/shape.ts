import {
  type KroCanvasContext,
  KroObj,
  KroObjDimUtils,
  KroPainted,
  KroRadialGradientFill,
  type KroShadow,
} from '#toolkit'
import { KroCanvasContainer } from './container.ts'
import { KroCanvasDrawUtils } from './draw-utils.ts'
import { fillStretched, hasCentre } from './gradients.ts'
import { isLoaded, requestPicture } from './pictures.ts'

/** The base of what has a figure. */
export abstract class KroCanvasShape extends KroPainted(KroCanvasContainer) {
  /** Path data, for the kinds of shapes that have it. */
  declare _d: string | undefined
  /** The address of the picture, for those that show one. */
  declare _href: string | undefined
  declare _picture: HTMLImageElement | undefined
  /** Kept from one painting to the next. */
  declare _outline: Path2D | undefined

  /** The figure remembers the values; its outline is made anew. */
  _set(name: string, value: any): void {
    if (name === 'd') this._d = value
    if (name === 'href') {
      this._href = value
      this._picture = undefined
    }
    this._outline = undefined
  }

  _getOutline(): Path2D {
    this._outline ??= this._createOutline()
    return this._outline
  }

  _createOutline(): Path2D {
    return new Path2D(this._d)
  }

  override RenderSelf(surface: CanvasRenderingContext2D): void {
    if (this._shadow && this._fill && this._stroke?.getAlpha() === 1) {
      // From beneath the fill, since the stroke would throw its shadow onto it.
      this._paintStroke(surface)
    }
    const isFilled = this._paintFill(surface)
    if (isFilled && this._shadow) surface.shadowColor = 'transparent'
    this._paintStroke(surface)
    if (this._shadow?._bInner) this._paintInnerShadow(surface, this._shadow)
  }

  _paintFill(surface: CanvasRenderingContext2D): boolean {
    const fill = this._fill
    if (!KroCanvasDrawUtils.applyFill(surface, fill, this)) return false
    if (fill instanceof KroRadialGradientFill && !hasCentre(fill)) fillStretched(surface, fill, this)
    else this._fillFigure(surface)
    return true
  }

  /** A shape throws its own shadow, and not that of what it holds. */
  override RenderChildren(surface: CanvasRenderingContext2D): void {
    if (this._shadow) surface.shadowColor = 'transparent'
    this._paintChildren(surface)
  }

  _paintStroke(surface: CanvasRenderingContext2D): void {
    if (KroCanvasDrawUtils.applyStroke(surface, this._stroke, this)) this._strokeFigure(surface)
  }

  _fillFigure(surface: CanvasRenderingContext2D): void {
    surface.fill(this._getOutline())
  }

  _strokeFigure(surface: CanvasRenderingContext2D): void {
    surface.stroke(this._getOutline())
  }

  /** One that is on its way shows with a later painting. */
  _paintPicture(surface: CanvasRenderingContext2D, x: number, y: number, w: number, h: number): void {
    if (!this._href) return
    this._picture ??= requestPicture(this._href, this._getContext() as KroCanvasContext)
    if (isLoaded(this._picture)) surface.drawImage(this._picture, x, y, w, h)
  }

  /** What lies around the figure throws a shadow into it, from so far away that nothing else of it shows. */
  _paintInnerShadow(surface: CanvasRenderingContext2D, shadow: KroShadow): void {
    const outline = this._getOutline()
    const { x, y, w, h } = KroObjDimUtils.getDimensionsSelf(this)!
    const reach = 2 * shadow._blurX + Math.abs(shadow._distance)
    const around = new Path2D(outline)
    around.rect(x - reach, y - reach, w + 2 * reach, h + 2 * reach)
    surface.save()
    surface.clip(outline)
    KroCanvasDrawUtils.applyShadow(surface, shadow)
    const { a, b } = surface.getTransform()
    const away = w + 2 * reach
    surface.shadowOffsetX -= a * away
    surface.shadowOffsetY -= b * away
    surface.translate(away, 0)
    surface.fillStyle = 'black'
    surface.fill(around, 'evenodd')
    surface.restore()
  }
}
KroObj.createSubclass(KroCanvasShape, KroCanvasContainer, 'KroCanvasShape')
