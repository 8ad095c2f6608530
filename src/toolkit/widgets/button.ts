import { KroObj } from '../core/obj.ts'
import { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'

/**
 * Shows one of three looks that its owner has drawn: up, over (while the mouse is on it) or down (while it is pressed).
 * To act on a click, listen to the button itself.
 */
export class KroButton extends KroContainer {
  /** For owners that store the button's state. */
  static readonly STATE_ENABLED = 0
  static readonly STATE_OVER = 1
  static readonly STATE_DOWN = 2

  declare upState: KroDisplayable | undefined
  declare overState: KroDisplayable | undefined
  declare downState: KroDisplayable | undefined
  declare _enabled: boolean
  /** Stored for the owner. */
  declare _tooltip: unknown

  constructor(
    context?: KroContext,
    upState?: KroDisplayable,
    overState?: KroDisplayable,
    downState?: KroDisplayable,
    id?: string,
  ) {
    super()
    if (new.target === KroButton) this.Init(context!, upState, overState, downState, id)
  }

  override Init(context: KroContext, upState?: any, overState?: any, downState?: any, id?: string): void {
    super.Init(context, id)
    this.setUpState(upState)
    this.setOverState(overState)
    this.setDownState(downState)
    this._enabled = false
    this.setEnabled(true)
    this._drawUpState()
  }

  isEnabled(): boolean {
    return this._enabled
  }

  /** A disabled button keeps its current look. */
  setEnabled(enabled: boolean): void {
    if (enabled === this._enabled) return
    this._enabled = enabled
    const looks = {
      mouseover: this._drawOverState,
      mouseout: this._drawUpState,
      mousedown: this._drawDownState,
      mouseup: this._drawOverState,
    }
    for (const [type, draw] of Object.entries(looks)) {
      if (enabled) this.addEventListener(type, draw, false, this)
      else this.removeEventListener(type, draw, false, this)
    }
  }

  setUpState(look: KroDisplayable | undefined): void {
    this.upState = this._replace(this.upState, look)
  }

  setOverState(look: KroDisplayable | undefined): void {
    this.overState = this._replace(this.overState, look)
  }

  setDownState(look: KroDisplayable | undefined): void {
    this.downState = this._replace(this.downState, look)
  }

  getTooltip(): unknown {
    return this._tooltip
  }

  setTooltip(tooltip: unknown): void {
    this._tooltip = tooltip
  }

  _drawUpState(): void {
    this._show(this.upState)
  }

  _drawOverState(): void {
    this._show(this.overState)
  }

  _drawDownState(): void {
    this._show(this.downState)
  }

  _show(shown: KroDisplayable | undefined): void {
    for (const look of [this.upState, this.overState, this.downState]) look?.setAlpha(look === shown ? 1 : 0)
  }

  /** Replaces a look. The new one is added on top, and stays visible until the mouse changes the look. */
  _replace(former: KroDisplayable | undefined, look: KroDisplayable | undefined): KroDisplayable | undefined {
    if (former === look) return look
    if (former) this.removeChild(former)
    this.addChild(look)
    return look
  }
}
KroObj.createSubclass(KroButton, KroContainer, 'KroButton')
