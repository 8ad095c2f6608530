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
 * The title and the labels along one side of a plot area. Where values stand, and the lines of the ticks, the plot
 * area has from the model, which is there once the axis has been measured or drawn.
 */
export class KroAxis extends KroContainer {
  /** The model holds this very record, so what a caller writes into it counts for the next drawing. */
  declare Options: AxisOptions
  /** A copy of the caller's record. */
  declare Data: AxisData | undefined
  declare Info: KroAxisInfo | undefined
  declare _labelRange: LabelExtent | undefined
  /** Shows the whole texts of what is cut; most axes do without. */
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

  /** May be called again, for other options. An axis sends no events. */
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

  /** Where the labels have to stay along the axis. Without it those at its ends may reach far beyond. */
  setLabelRange(range: LabelExtent): void {
    this._labelRange = range
  }

  /** Of the labels; 0 when the axis shows none. */
  getLineHeight(): number {
    const { rendered, style } = this.Options.tickLabel
    return rendered ? KroAxisRenderer.getLineHeight(this._context, style) : 0
  }

  /** The room that the axis needs, within the limits. Draws nothing. */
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
    // What the pointer is over goes without a word.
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
