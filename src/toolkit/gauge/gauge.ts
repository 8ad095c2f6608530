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
 * Shows one value. Each kind of gauge merges its defaults in `setOptions`, draws in `Render` and, if the user can drag
 * the value, returns the value at a position from `GetValueAt`.
 */
export abstract class KroGauge extends KroContainer {
  declare Options: GaugeOptions
  /** A copy of the host's record. Its value changes when the user changes it. */
  declare Data: GaugeData | undefined
  declare Width: number
  declare Height: number
  declare Bundle: KroGaugeBundle
  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  declare _eventHandler: KroGaugeEventManager
  /** Receives all touches of an editable gauge, as the drawing under the finger is replaced while it moves. */
  declare _editingOverlay: KroRect | undefined
  /** What the user is changing the value with, if they are. */
  declare _editedBy: 'pointer' | 'key' | undefined
  /** The value that the gauge would have without the user's change. */
  declare _oldValue: number | null
  /** The shapes that are animated when the value changes, in the same order in each drawing. */
  declare __shapes: AnimatedShape[]
  /** The current drawing. */
  declare _container: KroContainer | undefined
  /** The previous drawing, while a transition shows both. */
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

  /** Renders the gauge. Data and size that are not given stay as they were. */
  render(data?: GaugeData | null, width?: number, height?: number): void {
    if (data) this._setData(data)
    if (isNumber(width) && isNumber(height)) {
      this.Width = width
      this.Height = height
    }
    // A gauge without room is not on display yet.
    if (Math.min(this.Width, this.Height) <= 2 * this.Options.__layout.outerGap) return
    const formerShapes = this.__shapes
    this.__shapes = []
    // Attached only when complete, as the browser takes longer to add shapes to the page one by one.
    const container = new KroContainer(this._context)
    this.Render(container, this.Width, this.Height)
    this._replaceDrawing(container, !!data, formerShapes)
    this._fitEditingOverlay()
    this._context.queueRender()
  }

  /** Adds the overlay only if it is needed: most gauges are never touched, and a page may have hundreds. */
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

  /** Returns the area where a touch drags the value. Outside it, the page scrolls. */
  getTouchedBounds(): KroRectangle {
    return new KroRectangle(0, 0, this.Width, this.Height)
  }

  /** Stores a copy of the data. While the user is changing the value, new data do not replace it. */
  _setData(data: GaugeData): void {
    const { value } = this.__getData()
    this.Data = KroJSONUtils.clone(data)
    this.Data.thresholds?.sort((one, other) => reachOf(one) - reachOf(other) || 0)
    if (!this._editedBy) return
    this._oldValue = data.value ?? null
    this.Data.value = value
  }

  /** Draws the data, and adds the shapes that are animated when they change to `__shapes`. */
  Render(_container: KroContainer, _width: number, _height: number): void {}

  /**
   * Replaces the old drawing with the new one, at once or with an animation. After the first drawing, only new data
   * move.
   */
  _replaceDrawing(drawing: KroContainer, hasNewData: boolean, formerShapes: AnimatedShape[]): void {
    this._animation?.stop()
    const former = this._container
    // Removing a shape from under the pointer fires no event, so its tooltip would stay.
    this._eventHandler._hideOwnTooltip()
    this._container = drawing
    this.addChildAt(drawing, 0)
    const type = former ? this.Options.animationOnDataChange : this.Options.animationOnDisplay
    if (this._editedBy || (former && !hasNewData) || !type || type === 'none') {
      former?.discard()
      return
    }

    const duration = this.Options.animationDuration / 1000
    const { getTransition } = KroBlackBoxAnimationHandler
    const bounds = new KroRectangle(0, 0, this.Width, this.Height)
    let animation = getTransition(this._context, type, former, drawing, bounds, duration)
    if (animation) {
      // Presses on a drawing that is leaving are ignored.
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

  /** Creates the gauge's own animation for its first drawing. */
  CreateAnimationOnDisplay(
    _shapes: AnimatedShape[],
    _type: string,
    _duration: number,
  ): KroPlayable | undefined {
    return undefined
  }

  /** Moves each shape from where its predecessor was. */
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

  /** Returns the value that the host knows. The user may still cancel a change. */
  _getKnownValue(): number | null {
    return (this._editedBy ? this._oldValue : this.Data?.value) ?? null
  }

  /** Returns the full text of the label for that value, or an empty string if there is none. */
  getValueText(): string {
    const value = this._getKnownValue()
    return value === null || Number.isNaN(value) ? '' : KroGaugeRenderer.labelOf(value, this)
  }

  /** Returns the value at a position, or null if the user cannot choose one there. */
  GetValueAt(_x: number, _y: number): number | null {
    return null
  }

  /** Whether only a horizontal movement of a finger can change the value. */
  isDraggedSideways(): boolean {
    return false
  }

  /** Whether there is a value that the user may change. */
  _isEditable(): boolean {
    return this.Options.readOnly === false && KroGaugeDataUtils.hasData(this)
  }

  /** Called when the user presses the gauge. Returns false if there is nothing to change. */
  __processValueChangeStart(x: number, y: number): boolean {
    if (!this._isEditable() || this.GetValueAt(x, y) === null) return false
    this._takeHold('pointer')
    this.__processValueChangeMove(x, y)
    return true
  }

  /** Keeps the old value if a change is already in progress, as the end of the previous press may have been missed. */
  _takeHold(editedBy: 'pointer' | 'key'): void {
    if (!this._editedBy) this._oldValue = this.Data!.value ?? null
    this._editedBy = editedBy
  }

  __processValueChangeMove(x: number, y: number): void {
    const value = this.GetValueAt(x, y)
    // New data may have removed the range.
    if (value !== null) this._edit(value)
  }

  __processValueChangeEnd(x: number, y: number): void {
    this.__processValueChangeMove(x, y)
    this._letGo()
  }

  _letGo(): void {
    this._editedBy = undefined
    this.__dispatchEvent(new KroValueChangeEvent(this._oldValue, this.Data!.value!))
  }

  /** Returns whether the key changes the value. While the key is held down, the value keeps changing. */
  __processKeyDown(keyCode: number | undefined): boolean {
    if (!this._isEditable()) return false
    const value = findByKey(keyCode, this.__getData(), KroStyleUtils.isLocaleR2L())
    if (value === undefined) return false
    this._takeHold('key')
    this._edit(value)
    return true
  }

  /** A drag goes on when a key is released, or when the page takes the focus from the gauge. */
  __processKeysEnd(): void {
    if (this._editedBy === 'key') this._letGo()
  }

  /** Called when the system cancels the press, or the page scrolls instead. Restores the old value. */
  __processValueChangeCancel(): void {
    this._edit(this._oldValue)
    this._editedBy = undefined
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

  /** Stops animations and input. A gauge that is still on the page stays visible until its element is removed. */
  override destroy(): void {
    this._animation?.stop(true)
    this._eventHandler.destroy()
    if (!this.isOnStage()) super.destroy()
  }
}
KroObj.createSubclass(KroGauge, KroContainer, 'KroGauge')

/** Returns the end of a threshold. Thresholds without one keep their order. */
function reachOf({ maxValue }: GaugeThreshold): number {
  return maxValue ?? Number.POSITIVE_INFINITY
}

function isNumber(value: number | null | undefined): value is number {
  return value != null && !Number.isNaN(value)
}
