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

/** Base class of the shapes. */
export abstract class KroCanvasShape extends KroPainted(KroCanvasContainer) {
  /** Path data, for shapes that are defined by it. */
  declare _d: string | undefined
  /** The address of the picture, for shapes that show one. */
  declare _href: string | undefined
  declare _picture: HTMLImageElement | undefined
  /** Cached between repaints. */
  declare _outline: Path2D | undefined

  /** Stores path data and picture addresses; the figure itself stores all other values. Discards the cached outline. */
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
      // The stroke goes beneath the fill first, with its shadow. On top, it would cast that onto the fill.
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

  /** Only the shape itself casts its shadow, not its children. */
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

  /** A picture that is still loading appears with a later repaint. */
  _paintPicture(surface: CanvasRenderingContext2D, x: number, y: number, w: number, h: number): void {
    if (!this._href) return
    this._picture ??= requestPicture(this._href, this._getContext() as KroCanvasContext)
    if (isLoaded(this._picture)) surface.drawImage(this._picture, x, y, w, h)
  }

  /**
   * Paints the area around the figure so that it casts a shadow into it. The area itself is moved far away, so that
   * only its shadow is visible.
   */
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
