import { KroAgent } from '../../browser/agent.ts'
import { followMouse } from '../../browser/mouse-release.ts'
import { KroObj } from '../../core/obj.ts'
import { KroContainer } from '../../display/container.ts'
import { KroPath, KroRect } from '../../display/shapes.ts'
import { KroPathUtils } from '../../draw/path.ts'
import { KroSolidStroke } from '../../draw/strokes.ts'
import type { KroMouseEvent, KroTouch, KroTouchEvent } from '../../events/input-events.ts'
import type { TouchWidget } from '../../interaction/touch/claims.ts'
import { followFingers } from '../follow-fingers.ts'
import { KroScrollbarGripper } from './gripper.ts'
import { gradientLook, type Look, wear } from './looks.ts'
import type { KroScrollbar } from './scrollbar.ts'

const GRIP_COLOR = '#b6bbca'
/** Invisible, but still there for the mouse. */
const HIDDEN_ALPHA = 0.001

/** The part of a scrollbar that the user drags. If it can be resized, it has a gripper at each end. */
export class KroScrollbarThumb extends KroContainer implements TouchWidget {
  declare _sb: KroScrollbar
  declare _container: KroRect
  /** Four short lines in the middle. */
  declare _grip: KroPath
  declare _grippers: KroScrollbarGripper[]
  declare _plainLook: Look
  declare _highlight: Look
  declare _isDragged: boolean

  constructor(sb?: KroScrollbar, drawGrippers?: boolean) {
    super()
    if (new.target === KroScrollbarThumb) this.Init(sb, drawGrippers)
  }

  override Init(sb: any, drawGrippers?: any): void {
    super.Init(sb.getContext())
    this._sb = sb
    this._isDragged = false
    const angle = sb.isHorizontal() ? 270 : 0
    this._plainLook = gradientLook('#c2cadb', ['#ffffff', '#e4eef8'], angle)
    this._highlight = gradientLook('#097bf8', ['#ffffff', '#bfdefd'], angle)
    this._container = new KroRect(this._context, 0, 0, 0, 0)
    this._container.setPixelHinting(true)
    this._grip = new KroPath(this._context)
    this._grip.setStroke(new KroSolidStroke(GRIP_COLOR))
    this._grip.setMouseEnabled(false)
    this._grippers = drawGrippers ? [false, true].map(isAtEnd => new KroScrollbarGripper(this, isAtEnd)) : []
    for (const part of [this._grip, ...this._grippers]) this._container.addChild(part)
    this.addChild(this._container)
    this.updateSize()
    this.drawPlainState()
    followFingers(this, this)
    this._listenToMouse()
  }

  getScrollbar(): KroScrollbar {
    return this._sb
  }

  /** Takes over the position and length from the scrollbar. */
  updateSize(): void {
    const [start, length] = [this._sb.getThumbStart(), this._sb.getThumbLength()]
    const [x, y] = [this._sb.getX(), this._sb.getY()]
    const isHoriz = this._sb.isHorizontal()
    this._container.setPos(isHoriz ? x + start : x, isHoriz ? y : y + start)
    this._container.setWidth(isHoriz ? length : this._sb.getWidth())
    this._container.setHeight(isHoriz ? this._sb.getHeight() : length)
    this._grip.setCmds(this._getGripCmds())
    for (const gripper of this._grippers) gripper.updatePosition()
  }

  getX(): number {
    return this._container.getX()
  }

  getY(): number {
    return this._container.getY()
  }

  getWidth(): number {
    return this._container.getWidth()
  }

  getHeight(): number {
    return this._container.getHeight()
  }

  /** Returns the path of four lines across the bar. */
  _getGripCmds(): string {
    const cx = this.getX() + this.getWidth() / 2
    const cy = this.getY() + this.getHeight() / 2
    const { moveTo, lineTo } = KroPathUtils
    const lines = [-4.5, -1.5, 1.5, 4.5].map(at =>
      this._sb.isHorizontal()
        ? moveTo(cx + at, cy - 3) + lineTo(cx + at, cy + 3)
        : moveTo(cx - 3, cy + at) + lineTo(cx + 3, cy + at),
    )
    return lines.join('')
  }

  drawPlainState(): void {
    wear(this._container, this._plainLook)
  }

  drawHighlightState(): void {
    wear(this._container, this._highlight)
  }

  drawFullPlainState(): void {
    this.drawPlainState()
    for (const gripper of this._grippers) gripper.drawPlainState()
  }

  drawFullHighlightState(): void {
    this.drawHighlightState()
    for (const gripper of this._grippers) gripper.drawHighlightState()
  }

  /** On devices without touch, the grippers are visible only while the mouse is over the thumb. */
  _listenToMouse(): void {
    const hiddenAlpha = KroAgent.getAgent().isTouchDevice() ? 1 : HIDDEN_ALPHA
    const hover = (isOver: boolean) => {
      if (isOver) this.drawHighlightState()
      else this.drawPlainState()
      for (const gripper of this._grippers) gripper.setAlpha(isOver ? 1 : hiddenAlpha)
    }
    const listen = (type: string, act: (event: KroMouseEvent) => void) => {
      this.addEventListener(type, (event: KroMouseEvent) => {
        if (!this._isDragged) act(event)
        event.preventDefault()
      })
    }
    listen('mouseover', () => hover(true))
    listen('mouseout', () => hover(false))
    listen('mousedown', event => {
      hover(false)
      this._isDragged = true
      this._sb.processThumbDragStart(this._sb.getPointOf(event))
      followMouse(
        move => this._sb.processThumbDragMove(this._sb.getPointOf(move)),
        end => {
          this._isDragged = false
          this._sb.processThumbDragEnd(this._sb.getPointOf(end))
        },
      )
    })
    hover(false)
  }

  /** Ignores fingers that a gripper has already claimed. */
  immediateTouchAttempted(event: KroTouchEvent, touch: KroTouch): void {
    if (this._context.getTouchManager().containsTouchId(touch.identifier)) return
    this._sb.processThumbDragStart(this._sb.getPointOf(touch))
    this.claimFinger(event, touch, this, this._container, 'thumb')
  }

  /**
   * Claims a finger for the thumb or a gripper. The fingers on a scrollbar form a group, and highlight it until the
   * last one is lifted.
   */
  claimFinger(
    event: KroTouchEvent,
    touch: KroTouch,
    widget: TouchWidget,
    tipTarget: KroRect,
    type: string,
  ): void {
    const manager = this._context.getTouchManager()
    manager.saveProcessedTouchDefault(touch.identifier, widget, tipTarget, this._sb, type, widget)
    this.drawFullHighlightState()
    event.blockTouchHold()
  }

  immediateTouchMoved(event: KroTouchEvent, touch: KroTouch): void {
    this._sb.processThumbDragMove(this._sb.getPointOf(touch))
    event.preventDefault()
  }

  immediateTouchEnded(_event: KroTouchEvent | undefined, touch: KroTouch): void {
    this.releaseFinger()
    this._sb.processThumbDragEnd(this._sb.getPointOf(touch))
  }

  releaseFinger(): void {
    if (!this._context.getTouchManager().containsGrouping(this._sb)) this.drawFullPlainState()
  }
}
KroObj.createSubclass(KroScrollbarThumb, KroContainer, 'KroScrollbarThumb')
