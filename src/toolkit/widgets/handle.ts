import { KroObj } from '../core/obj.ts'
import { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import { KroClipPath } from '../draw/clip-path.ts'
import type { KroRectangle } from '../draw/values.ts'

/** The left, top, right and bottom edge. */
export type BoundingPoints = [left: number, top: number, right: number, bottom: number]

type HandleArgs = [
  id?: string,
  boundRect?: BoundingPoints | null,
  clipRect?: KroRectangle | null,
  clipId?: string,
]

/**
 * A group of objects that move together behind a window that does not move. It keeps the points and the rectangle that
 * are passed to it, and changes them.
 */
export class KroHandle extends KroContainer {
  declare Id: string
  /** How far the group has been moved. */
  declare _x: number
  declare _y: number
  declare _boundRect: BoundingPoints | null
  /** In the parent's coordinates. */
  declare _clipRect: KroRectangle | null
  declare _clipId: string

  constructor(context?: KroContext, ...args: HandleArgs) {
    super()
    if (new.target === KroHandle) this.Init(context!, ...args)
  }

  override Init(
    context: KroContext,
    id?: any,
    boundRect?: BoundingPoints | null,
    clipRect?: KroRectangle | null,
    clipId?: string,
  ): void {
    super.Init(context, id)
    this.Id = id
    this._x = 0
    this._y = 0
    this._boundRect = boundRect ?? null
    this._clipRect = normalize(clipRect)
    this._clipId = clipId!
  }

  override getId(): string {
    return this.Id
  }

  getBoundingPoints(): BoundingPoints | null {
    return this._boundRect
  }

  getClipRect(): KroRectangle | null {
    return this._clipRect
  }

  /** Takes effect with the next `render`. */
  setClipRect(clipRect: KroRectangle | null): void {
    this._clipRect = normalize(clipRect)
  }

  getX(): number {
    return this._x
  }

  getY(): number {
    return this._y
  }

  moveX(distance: number): void {
    this._x += distance
    if (this._boundRect) {
      this._boundRect[0] += distance
      this._boundRect[2] += distance
    }
    this.setTranslateX(this.getTranslateX() + distance)
  }

  moveY(distance: number): void {
    this._y += distance
    if (this._boundRect) {
      this._boundRect[1] += distance
      this._boundRect[3] += distance
    }
    this.setTranslateY(this.getTranslateY() + distance)
  }

  render(): void {
    if (!this._clipRect) return
    const { x, y, w, h } = this._clipRect
    const clipPath = new KroClipPath(this._clipId)
    clipPath.addRect(x, y, w, h)
    this.setClipPath(clipPath)
  }
}
KroObj.createSubclass(KroHandle, KroContainer, 'KroHandle')

/** Turns a negative size into a positive one that covers the same area. */
function normalize(rect: KroRectangle | null | undefined): KroRectangle | null {
  if (!rect) return null
  if (rect.w < 0) {
    rect.x += rect.w
    rect.w = -rect.w
  }
  if (rect.h < 0) {
    rect.y += rect.h
    rect.h = -rect.h
  }
  return rect
}
