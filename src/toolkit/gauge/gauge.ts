import {
  type ComponentCallback,
  KroAgent,
  type KroBaseComponentEvent,
  KroBlackBoxAnimationHandler,
  KroContainer,
  type KroContext,
  KroEventDispatcher,
  KroJSONUtils,
  KroObj,
  KroPlayable,
  KroRect,
  KroRectangle,
  KroSolidFill,
  KroStyleUtils,
  KroValueChangeEvent,
} from '#toolkit'
import { type AnimatedShape, moveShapes } from './animated-shapes.ts'
import { KroGaugeEventManager } from './event-manager.ts'
import { KroGaugeBundle, KroGaugeRenderer } from './gauge-renderer.ts'
import type { GaugeData, GaugeOptions, GaugeThreshold, GaugeUserOptions } from './options.ts'
import { KroGaugeDataUtils } from './thresholds.ts'
import { findByKey } from './value-keys.ts'

export type GaugeArgs<Options extends GaugeOptions = GaugeOptions> = [
  context?: KroContext,
  callback?: ComponentCallback | null,
  callbackObj?: unknown,
  options?: GaugeUserOptions<Options> | null,
]

/**
 * Shows one value. A kind of gauge merges its defaults in `setOptions`, draws in `Render` and, where the user can drag
 * the value, tells in `GetValueAt` which one stands where.
 */
export abstract class KroGauge extends KroContainer {
  declare Options: GaugeOptions
  /** A copy of the host's record, in which the user changes the value. */
  declare Data: GaugeData | undefined
  declare Width: number
  declare Height: number
  declare Bundle: KroGaugeBundle
  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  declare _eventHandler: KroGaugeEventManager
  /** Takes all touches of a gauge that can be edited: the drawing under the finger is replaced as it moves. */
  declare _editingOverlay: KroRect | undefined
  /** The user holds the value. */
  declare _bEditing: boolean
  /** What the value would be without the user. */
  declare _oldValue: number | null
  /** The shapes of the drawing that move when the value changes, in the same order in each drawing. */
  declare __shapes: AnimatedShape[]
  /** The drawing. */
  declare _container: KroContainer | undefined
  /** The drawing before it, while a transition shows both. */
  declare _oldContainer: KroContainer | undefined
  declare _animation: KroPlayable | undefined

  override Init(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: GaugeUserOptions | null,
  ): void {
    super.Init(context)
    this.setId(`gauge1000${Math.floor(Math.random() * 10_000)}`)
    this._callback = callback ?? undefined
    this._callbackObj = callbackObj
    this.setOptions(options)
    this.Bundle = new KroGaugeBundle()
    this.Width = 0
    this.Height = 0
    this.__shapes = []
    this._bEditing = false
    this._eventHandler = new KroGaugeEventManager(this)
  }

  /** Takes effect with the next `render`. */
  setOptions(options?: GaugeUserOptions | null): void {
    this.Options = options as GaugeOptions
    if (!this._context.supportsAnimation()) {
      this.Options.animationOnDisplay = 'none'
      this.Options.animationOnDataChange = 'none'
    }
  }

  /** Without data the gauge is drawn anew from what it has, without a size at its last one. */
  render(data?: GaugeData | null, width?: number, height?: number): void {
    if (data) this._setData(data)
    if (isNumber(width) && isNumber(height)) {
      this.Width = width
      this.Height = height
    }
    // What has no room is not on display yet.
    if (Math.min(this.Width, this.Height) <= 2 * this.Options.__layout.outerGap) return
    const formerShapes = this.__shapes
    this.__shapes = []
    // Off the page until it is whole: there each new shape costs the browser more.
    const container = new KroContainer(this._context)
    this.Render(container, this.Width, this.Height)
    this._replaceDrawing(container, !!data, formerShapes)
    this._fitEditingOverlay()
    this._context.queueRender()
  }

  /** Most gauges are never touched, and a page may have hundreds. */
  _fitEditingOverlay(): void {
    const isTouched = this._isEditable() && KroAgent.getAgent().isTouchDevice()
    if (isTouched && !this._editingOverlay) {
      this._editingOverlay = new KroRect(this._context, 0, 0, 0, 0)
      this._editingOverlay.setFill(new KroSolidFill('#000000', 0.001))
      this.addChild(this._editingOverlay)
    }
    const { x, y, w, h } = isTouched ? this.getTouchedBounds() : new KroRectangle()
    this._editingOverlay?.setX(x)
    this._editingOverlay?.setY(y)
    this._editingOverlay?.setWidth(w)
    this._editingOverlay?.setHeight(h)
  }

  /** Where a finger takes hold of the value. Beside it the page scrolls. */
  getTouchedBounds(): KroRectangle {
    return new KroRectangle(0, 0, this.Width, this.Height)
  }

  /** New data do not take the value out of the user's hand. */
  _setData(data: GaugeData): void {
    const { value } = this.__getData()
    this.Data = KroJSONUtils.clone(data)
    this.Data.thresholds?.sort((one, other) => reachOf(one) - reachOf(other) || 0)
    if (!this._bEditing) return
    this._oldValue = data.value ?? null
    this.Data.value = value
  }

  /** Draws what the data say, and lists in `__shapes` what moves when they change. */
  Render(_container: KroContainer, _width: number, _height: number): void {}

  /** The new drawing takes the place of the old one, at once or by an animation. Only new data move. */
  _replaceDrawing(drawing: KroContainer, hasNewData: boolean, formerShapes: AnimatedShape[]): void {
    this._animation?.stop()
    const former = this._container
    // What the pointer is over goes without a word.
    this._eventHandler._hideOwnTooltip()
    this._container = drawing
    this.addChildAt(drawing, 0)
    const type = former ? this.Options.animationOnDataChange : this.Options.animationOnDisplay
    if (this._bEditing || (former && !hasNewData) || !type || type === 'none') {
      former?.discard()
      return
    }

    const duration = this.Options.animationDuration / 1000
    const { getTransition } = KroBlackBoxAnimationHandler
    const bounds = new KroRectangle(0, 0, this.Width, this.Height)
    let animation = getTransition(this._context, type, former, drawing, bounds, duration)
    if (animation) {
      // Who presses what is on its way out means nothing by it.
      former?.setMouseEnabled(false)
      this._oldContainer = former
    } else {
      former?.discard()
      animation = former
        ? this.CreateAnimationOnDataChange(formerShapes, this.__shapes, type, duration)
        : this.CreateAnimationOnDisplay(this.__shapes, type, duration)
    }
    if (!animation) return
    this._animation = animation
    KroPlayable.appendOnEnd(animation, this._onAnimationEnd, this)
    animation.play()
  }

  /** The gauge's own way to appear. */
  CreateAnimationOnDisplay(
    _shapes: AnimatedShape[],
    _type: string,
    _duration: number,
  ): KroPlayable | undefined {
    return undefined
  }

  /** Each shape comes from where the one in its place was. */
  CreateAnimationOnDataChange(
    formerShapes: AnimatedShape[],
    shapes: AnimatedShape[],
    _type: string,
    duration: number,
  ): KroPlayable | undefined {
    const moves = shapes
      .slice(0, formerShapes.length)
      .map((shape, i) => ({ shape, from: formerShapes[i]!.getAnimationParams() }))
    return moveShapes(this._context, moves, duration)
  }

  _onAnimationEnd(): void {
    this._animation = undefined
    this._oldContainer?.discard()
    this._oldContainer = undefined
  }

  /** The value as its label says it where there is room; empty without one. */
  getValueText(): string {
    return KroGaugeDataUtils.hasData(this) ? KroGaugeRenderer.labelOf(this.Data!.value!, this) : ''
  }

  /** Null where the user cannot choose a value. */
  GetValueAt(_x: number, _y: number): number | null {
    return null
  }

  /** Whether a finger that moves up or down cannot mean the value. */
  isDraggedSideways(): boolean {
    return false
  }

  _isEditable(): boolean {
    return this.Options.readOnly === false
  }

  /** The user presses the value. Answers false where there is nothing to change. */
  __processValueChangeStart(x: number, y: number): boolean {
    if (!this._isEditable() || this.GetValueAt(x, y) === null) return false
    this._takeHold()
    this.__processValueChangeMove(x, y)
    return true
  }

  /** The end of the press before may have gone unheard. */
  _takeHold(): void {
    if (!this._bEditing) this._oldValue = this.Data!.value ?? null
    this._bEditing = true
  }

  __processValueChangeMove(x: number, y: number): void {
    const value = this.GetValueAt(x, y)
    // New data may have taken the range away.
    if (value !== null) this._edit(value)
  }

  __processValueChangeEnd(x: number, y: number): void {
    this.__processValueChangeMove(x, y)
    this._letGo()
  }

  _letGo(): void {
    this._bEditing = false
    this.__dispatchEvent(new KroValueChangeEvent(this._oldValue, this.Data!.value!))
  }

  /** Answers whether the key changes the value. One that is held down takes it on and on, until it is let go. */
  __processKeyDown(keyCode: number | undefined): boolean {
    if (!this._isEditable() || !KroGaugeDataUtils.hasData(this)) return false
    const value = findByKey(keyCode, this.__getData(), KroStyleUtils.isLocaleR2L())
    if (value === undefined) return false
    this._takeHold()
    this._edit(value)
    return true
  }

  __processKeysEnd(): void {
    if (this._bEditing) this._letGo()
  }

  /** The system has taken the press away: the user has chosen nothing. */
  __processValueChangeCancel(): void {
    this._edit(this._oldValue)
    this._bEditing = false
  }

  _edit(value: number | null): void {
    this.Data!.value = value
    this.render()
  }

  __dispatchEvent(event: KroBaseComponentEvent): void {
    KroEventDispatcher.dispatchEvent(this._callback, this._callbackObj, this, event)
  }

  __getBundle(): KroGaugeBundle {
    return this.Bundle
  }

  __getData(): GaugeData {
    return this.Data ?? {}
  }

  __getOptions(): GaugeOptions {
    return this.Options
  }

  __getEventManager(): KroGaugeEventManager {
    return this._eventHandler
  }

  /** A drawing that is still to be seen stays whole until its element goes. */
  override destroy(): void {
    this._animation?.stop(true)
    this._eventHandler.destroy()
    if (!this.isOnStage()) super.destroy()
  }
}
KroObj.createSubclass(KroGauge, KroContainer, 'KroGauge')

/** How far a threshold reaches. Those without an end keep their order. */
function reachOf({ maxValue }: GaugeThreshold): number {
  return maxValue ?? Number.POSITIVE_INFINITY
}

function isNumber(value: number | null | undefined): value is number {
  return value != null && !Number.isNaN(value)
}
