import { KroObj } from '../core/obj.ts'
import { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import { KroCircle, KroRect } from '../display/shapes.ts'
import { KroClipPath } from '../draw/clip-path.ts'
import { type KroFill, KroSolidFill } from '../draw/fills.ts'

const BORDER_WIDTH = 2

/**
 * A round magnifying lens: an enlarged copy of a drawing, with the point under the finger in its centre. Its owner
 * calls `initialize` once, passes it the drawing whenever the lens is dirty, and moves it with the finger.
 */
export class KroMagnifyLens extends KroContainer {
  static readonly DEFAULT_BACKGROUND_COLOR = '#ffffff'

  declare _backgroundFill: KroFill
  declare _rimFillColor: string
  declare _zoomFactor: number
  declare _zoomSize: number
  declare _isDirty: boolean
  declare _view: KroContainer | undefined
  declare _content: KroContainer | undefined

  constructor(context?: KroContext) {
    super()
    if (new.target === KroMagnifyLens) this.Init(context!)
  }

  override Init(context: KroContext): void {
    super.Init(context, 'maglens')
    this._backgroundFill = new KroSolidFill(KroMagnifyLens.DEFAULT_BACKGROUND_COLOR)
    this._rimFillColor = 'black'
    this._zoomFactor = 3
    this._zoomSize = 91
    this._isDirty = true
    this._view = undefined
    this._content = undefined
    this.setMouseEnabled(false)
    this.setTranslateX(BORDER_WIDTH)
    this.setTranslateY(BORDER_WIDTH)
  }

  /** Whether the drawing has changed since it was copied. */
  isDirty(): boolean {
    return this._isDirty
  }

  setDirty(dirty: boolean): void {
    this._isDirty = dirty
  }

  setZoomFactor(factor: number): void {
    this._zoomFactor = factor
  }

  /** Sets the diameter without the rim. Like the colour of the rim, it must be set before `initialize`. */
  setSize(size: number): void {
    this._zoomSize = size
  }

  setRimFillColor(color: string): void {
    this._rimFillColor = color
  }

  /** Sets the fill that is visible where the drawing is empty. */
  setBackgroundFill(fill: KroFill): void {
    this._backgroundFill = fill
  }

  getSize(): number {
    return this._zoomSize + 2 * BORDER_WIDTH
  }

  getRootDisplayable(): this {
    return this
  }

  getDisplayWidth(): number {
    return this.getSize()
  }

  getDisplayHeight(): number {
    return this.getSize()
  }

  initialize(): void {
    if (this._view) return
    const radius = this._zoomSize / 2
    const rim = new KroCircle(this._context, radius, radius, radius + BORDER_WIDTH)
    rim.setFill(new KroSolidFill(this._rimFillColor, 1))
    rim.setMouseEnabled(false)
    this.addChild(rim)
    const clipPath = new KroClipPath('thisclippath')
    clipPath.addEllipse(radius, radius, radius, radius)
    this._view = new KroContainer(this._context, 'clipContainer')
    this._view.setClipPath(clipPath)
    this._view.setMouseEnabled(false)
    this.addChild(this._view)
  }

  /** Moves the copy so that the given point of the stage is in the centre. */
  UpdatePosition(x: number, y: number): void {
    this._content?.setTranslateX(this._zoomSize / 2 - x * this._zoomFactor)
    this._content?.setTranslateY(this._zoomSize / 2 - y * this._zoomFactor)
  }

  /** Returns the copy that the lens enlarges. */
  GetMagnifyContent(container: KroContainer): KroContainer {
    return container.createCopy()
  }

  clearContent(): void {
    this._content?.discard()
    this._content = undefined
  }

  updateMagnifyContent(container: KroContainer): void {
    this.clearContent()
    const content = new KroContainer(this._context)
    const bounds = container.getDimensions()
    if (bounds) {
      const backdrop = new KroRect(this._context, bounds.x, bounds.y, bounds.w, bounds.h)
      backdrop.setFill(this._backgroundFill)
      content.addChild(backdrop)
    }
    content.addChild(this.GetMagnifyContent(container))
    content.setScaleX(this._zoomFactor)
    content.setScaleY(this._zoomFactor)
    content.setMouseEnabled(false)
    this._view!.addChild(content)
    this._content = content
  }
}
KroObj.createSubclass(KroMagnifyLens, KroContainer, 'KroMagnifyLens')
