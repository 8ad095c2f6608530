import {
  type ComponentCallback,
  KroContainer,
  type KroContext,
  KroEventManager,
  KroJSONUtils,
  KroObj,
  KroRectangle,
} from '#toolkit'
import type { KroAxisInfo } from './axis-info.ts'
import { KroAxisRenderer } from './axis-renderer.ts'
import type { LabelExtent } from './label-row.ts'
import { type AxisData, type AxisOptions, type AxisUserOptions, KroAxisDefaults } from './options.ts'

/**
 * The title and the labels along one side of a plot area. The plot area takes the coordinates of values and the grid
 * lines from the model, which exists once the axis has been measured or drawn.
 */
export class KroAxis extends KroContainer {
  /** The model uses the same record, so changes that a caller makes to it take effect with the next drawing. */
  declare Options: AxisOptions
  /** A copy of the caller's record. */
  declare Data: AxisData | undefined
  declare Info: KroAxisInfo | undefined
  declare _labelRange: LabelExtent | undefined
  /** Shows the whole text of truncated labels. Created on demand, since most axes do not need it. */
  declare _eventManager: KroEventManager | undefined

  static newInstance(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: AxisUserOptions | null,
  ): KroAxis {
    return new KroAxis(context, callback, callbackObj, options)
  }

  constructor(
    context?: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: AxisUserOptions | null,
  ) {
    super()
    if (new.target === KroAxis) this.Init(context!, callback, callbackObj, options)
  }

  /** May be called again to change the options. The callback is never called, since an axis sends no events. */
  override Init(
    context: KroContext,
    _callback?: ComponentCallback | null,
    _callbackObj?: unknown,
    options?: AxisUserOptions | null,
  ): void {
    this._eventManager?.destroy()
    this._eventManager = undefined
    this.destroyChildren()
    super.Init(context)
    this.setOptions(options)
  }

  setOptions(options?: AxisUserOptions | null): void {
    this.Options = KroAxisDefaults.calcOptions(options)
  }

  /** Sets the range that the labels must stay in. Without it, those at the ends may extend far beyond the axis. */
  setLabelRange(range: LabelExtent): void {
    this._labelRange = range
  }

  /** Returns the line height of the labels, or 0 if the axis shows none. */
  getLineHeight(): number {
    const { rendered, style } = this.Options.tickLabel
    return rendered ? KroAxisRenderer.getLineHeight(this._context, style) : 0
  }

  /**
   * Returns the size that the axis needs, without drawing it. It can exceed the limits, since numbers are never cut.
   */
  getPreferredSize(
    data: AxisData | null | undefined,
    maxWidth: number,
    maxHeight: number,
  ): { width: number; height: number } {
    this.Data = KroJSONUtils.clone(data) ?? undefined
    return KroAxisRenderer.getPreferredSize(this, new KroRectangle(0, 0, maxWidth, maxHeight))
  }

  render(data: AxisData | null | undefined, width: number, height: number, x = 0, y = 0): void {
    this.Data = KroJSONUtils.clone(data) ?? undefined
    // Removing a label from under the pointer raises no event, so its tooltip would stay.
    this._eventManager?._hideOwnTooltip()
    this.destroyChildren()
    KroAxisRenderer.render(this, new KroRectangle(x, y, width, height))
    this._context.queueRender()
  }

  override destroy(): void {
    this._eventManager?.destroy()
    super.destroy()
  }

  __getData(): AxisData {
    return this.Data ?? {}
  }

  __getOptions(): AxisOptions {
    return this.Options
  }

  __getEventManager(): KroEventManager {
    if (!this._eventManager) {
      this._eventManager = new KroEventManager(this._context)
      this._eventManager.addListeners(this)
    }
    return this._eventManager
  }

  __getInfo(): KroAxisInfo | undefined {
    return this.Info
  }

  __setInfo(info: KroAxisInfo | undefined): void {
    this.Info = info
  }
}
KroObj.createSubclass(KroAxis, KroContainer, 'KroAxis')
