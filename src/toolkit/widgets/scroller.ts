import { KroAgent } from '../browser/agent.ts'
import { KroObj } from '../core/obj.ts'
import { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import { KroSelectionEffectUtils } from '../display/selection.ts'
import { KroPath, KroRect } from '../display/shapes.ts'
import { type KroFill, KroLinearGradientFill, KroSolidFill } from '../draw/fills.ts'
import { KroSolidStroke } from '../draw/strokes.ts'

/** Invisible, but still hit by the pointer. */
const UNSEEN = 0.001
/** How far a finger may miss its button, on the side away from the items. */
const TOUCH_MARGIN = 15

/** A button that scrolls a legend. It only draws the button: its owner sets its state, and listens to it. */
export abstract class KroBaseScroller extends KroContainer {
  static readonly TYPE_DISABLED = 0
  static readonly TYPE_ENABLED = 1
  static readonly TYPE_ACTIVE = 2

  static readonly SYMBOL_WIDTH = 11
  static readonly SYMBOL_HEIGHT = 5

  static readonly UP_BORDER_COLOR = '#858585'
  static readonly UP_FILL_COLOR = '#FFFFFF'
  static readonly OVER_BORDER_COLOR = '#7BA0D9'
  static readonly OVER_FILL_COLORS = ['#BFD8FB', '#FFFFFF']
  static readonly SYMBOL_BORDER_COLOR_UP = '#46566C'
  static readonly SYMBOL_FILL_COLOR_UP = '#625D5D'
  static readonly SYMBOL_BORDER_COLOR_OVER = '#858585'
  static readonly SYMBOL_FILL_COLOR_OVER = '#46566C'
  static readonly SYMBOL_BORDER_COLOR_DISABLED = '#999999'
  static readonly SYMBOL_FILL_COLOR_UP_DISABLED = '#999999'

  declare _width: number
  declare _height: number
  /** Set by the owner. Until then, the button looks disabled. */
  declare _upStateType: number | undefined
  /** The outline, which is visible while the pointer is on the button or presses it. */
  declare _button: KroPath
  /** The line on the side of the items, which is visible the rest of the time. */
  declare _upButton: KroPath
  declare _pointer: KroPath

  override Init(context: KroContext, w?: any, h?: any, id?: any): void {
    super.Init(context, `legendScroller_${id}`)
    this._width = w
    this._height = h
    if (KroAgent.getAgent().isTouchDevice()) this.addChild(this._createTouchArea())

    const cursor = KroSelectionEffectUtils.getSelectingCursor()
    this._button = new KroPath(context, `M0,0L${w},0L${w},${h}L0,${h}Z`)
    this._button.setCursor(cursor)
    this._button.setPixelHinting(true)
    this._upButton = this._drawUpButtonShape()
    this._upButton.setPixelHinting(true)
    this._pointer = this._drawSymbol()
    this._pointer.setCursor(cursor)
    for (const shape of [this._button, this._upButton, this._pointer]) this.addChild(shape)
    this.drawUpState()
  }

  abstract _drawSymbol(): KroPath
  abstract _drawUpButtonShape(): KroPath
  abstract _createTouchArea(): KroRect

  addMouseEventHandlers(): void {
    this.addEventListener('mouseout', this.mouseOutHandler, false, this)
    this.addEventListener('mouseover', this.mouseOverHandler, false, this)
  }

  mouseOverHandler(): void {
    if (this._upStateType === KroBaseScroller.TYPE_ENABLED) this.drawOverState()
  }

  mouseOutHandler(): void {
    if (this._upStateType === KroBaseScroller.TYPE_ENABLED) this.drawUpState()
  }

  setUpStateType(type: number): void {
    this._upStateType = type
    this.drawUpState()
  }

  /** Draws the button as it looks without the pointer on it. */
  drawUpState(): void {
    if (this._upStateType === KroBaseScroller.TYPE_ENABLED) this.drawEnabledState()
    else if (this._upStateType === KroBaseScroller.TYPE_ACTIVE) this.drawActiveState()
    else this.drawDisabledState()
  }

  drawEnabledState(): void {
    // A fill makes the whole button react to the pointer, even if the fill is invisible.
    this._drawLine(KroBaseScroller.UP_BORDER_COLOR)
    this._button.setFill(new KroSolidFill(KroBaseScroller.UP_FILL_COLOR, 0))
    this._paintSymbol(KroBaseScroller.SYMBOL_FILL_COLOR_UP, KroBaseScroller.SYMBOL_BORDER_COLOR_UP)
  }

  drawDisabledState(): void {
    const { SYMBOL_FILL_COLOR_UP_DISABLED: color } = KroBaseScroller
    this._drawLine(color)
    this._paintSymbol(color, KroBaseScroller.SYMBOL_BORDER_COLOR_DISABLED)
  }

  drawActiveState(): void {
    if (this._upStateType === KroBaseScroller.TYPE_DISABLED) return
    this._drawOutline(new KroSolidFill(KroBaseScroller.UP_FILL_COLOR), KroBaseScroller.UP_BORDER_COLOR)
    this._paintSymbol(KroBaseScroller.SYMBOL_FILL_COLOR_UP, KroBaseScroller.SYMBOL_BORDER_COLOR_UP)
  }

  drawOverState(): void {
    if (this._upStateType === KroBaseScroller.TYPE_DISABLED) return
    const fill = new KroLinearGradientFill(90, KroBaseScroller.OVER_FILL_COLORS)
    this._drawOutline(fill, KroBaseScroller.OVER_BORDER_COLOR)
    this._paintSymbol(KroBaseScroller.SYMBOL_FILL_COLOR_OVER, KroBaseScroller.SYMBOL_BORDER_COLOR_OVER)
  }

  _drawLine(color: string): void {
    this._button.setAlpha(UNSEEN)
    this._upButton.setAlpha(1)
    this._upButton.setStroke(new KroSolidStroke(color))
  }

  _drawOutline(fill: KroFill, borderColor: string): void {
    this._button.setAlpha(1)
    this._button.setFill(fill)
    this._button.setStroke(new KroSolidStroke(borderColor))
    this._upButton.setAlpha(UNSEEN)
  }

  _paintSymbol(color: string, borderColor: string): void {
    this._pointer.setFill(new KroSolidFill(color))
    this._pointer.setStroke(new KroSolidStroke(borderColor))
  }

  _newTouchArea(y: number): KroRect {
    const area = new KroRect(this._context, 0, y, this._width, this._height + TOUCH_MARGIN)
    area.setFill(new KroSolidFill('#FFFFFF', UNSEEN))
    return area
  }

  /** Returns a triangle in the centre of the button, with its apex at the top or at the bottom. */
  _newSymbol(apexY: number, baseY: number): KroPath {
    const { SYMBOL_WIDTH: w, SYMBOL_HEIGHT: h } = KroBaseScroller
    const x = (this._width - w) / 2
    const y = (this._height - h) / 2
    const points = [`${x + w / 2},${y + apexY}`, `${x + w},${y + baseY}`, `${x},${y + baseY}`]
    return new KroPath(this._context, `M${points.join('L')}Z`)
  }

  _newLine(y: number): KroPath {
    return new KroPath(this._context, `M0,${y}L${this._width},${y}`)
  }
}
KroObj.createSubclass(KroBaseScroller, KroContainer, 'KroBaseScroller')

/** The button above the items, which scrolls back to the first one. */
export class KroUpScroller extends KroBaseScroller {
  constructor(context?: KroContext, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroUpScroller) this.Init(context!, w, h, id)
  }

  _drawSymbol(): KroPath {
    return this._newSymbol(0, KroBaseScroller.SYMBOL_HEIGHT)
  }

  _drawUpButtonShape(): KroPath {
    return this._newLine(this._height)
  }

  _createTouchArea(): KroRect {
    return this._newTouchArea(-TOUCH_MARGIN)
  }
}
KroObj.createSubclass(KroUpScroller, KroBaseScroller, 'KroUpScroller')

/** The button below the items, which scrolls to the last one. */
export class KroDownScroller extends KroBaseScroller {
  constructor(context?: KroContext, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroDownScroller) this.Init(context!, w, h, id)
  }

  _drawSymbol(): KroPath {
    return this._newSymbol(KroBaseScroller.SYMBOL_HEIGHT, 0)
  }

  _drawUpButtonShape(): KroPath {
    return this._newLine(0)
  }

  _createTouchArea(): KroRect {
    return this._newTouchArea(0)
  }
}
KroObj.createSubclass(KroDownScroller, KroBaseScroller, 'KroDownScroller')
