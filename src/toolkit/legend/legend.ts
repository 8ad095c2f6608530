import {
  type ComponentCallback,
  type KroBaseComponentEvent,
  KroCategoryRolloverEvent,
  KroCategoryRolloverHandler,
  KroContainer,
  type KroContext,
  KroEventDispatcher,
  KroJSONUtils,
  KroObj,
  KroRectangle,
  type KroScrollableLegend,
} from '#toolkit'
import { KroLegendEventManager, type LegendFocusHandler } from './event-manager.ts'
import type { KroLegendObjPeer } from './legend-object.ts'
import { KroLegendRenderer, type LegendSize } from './legend-renderer.ts'
import { LegendTexts } from './legend-texts.ts'
import { KroLegendDefaults, type LegendData, type LegendOptions, type LegendUserOptions } from './options.ts'
import { KroLegendSeriesRolloverHandler } from './rollover-handlers.ts'

type LegendArgs = [
  context?: KroContext,
  callback?: ComponentCallback | null,
  callbackObj?: unknown,
  options?: LegendUserOptions | null,
]

/** Shows which marker stands for which category. If it belongs to a chart, the chart is its callback object. */
export class KroLegend extends KroContainer {
  declare Options: LegendOptions
  /** A copy of the caller's record, in which hidden categories are marked. */
  declare Data: LegendData | undefined
  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  declare _eventHandler: KroLegendEventManager | undefined
  declare _peers: KroLegendObjPeer[]
  declare _scrollableSections: KroScrollableLegend[]
  declare _texts: LegendTexts

  static newInstance(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: LegendUserOptions | null,
  ): KroLegend {
    return new KroLegend(context, callback, callbackObj, options)
  }

  constructor(...args: LegendArgs) {
    super()
    if (new.target === KroLegend) this.Init(...(args as Required<LegendArgs>))
  }

  override Init(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: LegendUserOptions | null,
  ): void {
    this._eventHandler?.destroy()
    this.destroyChildren()
    super.Init(context)
    this.setId(`legend1000${Math.floor(Math.random() * 10_000)}`)
    this._callback = callback ?? undefined
    this._callbackObj = callbackObj
    this._peers = []
    this._scrollableSections = []
    this._texts = new LegendTexts(context)
    this.setOptions(options)

    const manager = new KroLegendEventManager(this)
    this._eventHandler = manager
    manager.addListeners(this)
    const chart = (callbackObj ?? undefined) as HostChart | undefined
    if (chart?.__isDataCursorEnabled?.()) manager.setSeriesFocusHandler(newFocusHandler(chart, this))
    if (this.Options.rolloverBehavior === 'dim') {
      manager.setSeriesRolloverHandler(new KroLegendSeriesRolloverHandler(chart, manager, this))
    }
  }

  setOptions(options?: LegendUserOptions | null): void {
    this.Options = KroLegendDefaults.calcOptions(options)
  }

  /**
   * Returns the size that the legend needs, without drawing it. The outer gaps are not part of the limits, but of the
   * result.
   */
  getPreferredSize(data: LegendData | null | undefined, maxWidth: number, maxHeight: number): LegendSize {
    this.Data = KroJSONUtils.clone(data) ?? undefined
    return KroLegendRenderer.getPreferredSize(this, maxWidth, maxHeight)
  }

  render(data: LegendData | null | undefined, width: number, height: number): void {
    this.Data = KroJSONUtils.clone(data) ?? undefined
    // Removing an item from under the pointer fires no event, so its tooltip would stay.
    this._eventHandler?._hideOwnTooltip()
    this.destroyChildren()
    this._peers = []
    this._scrollableSections = []
    KroLegendRenderer.render(this, new KroRectangle(0, 0, width, height))
    this._texts = new LegendTexts(this._context)
    this._context.queueRender()
  }

  /** Scrolls to where the user had scrolled the former legend. */
  continueFrom(former: KroLegend): void {
    this._scrollableSections.forEach((section, index) => {
      section.scrollFromTop(former._scrollableSections[index]?.getScrollOffset() ?? 0)
    })
  }

  override destroy(): void {
    this._eventHandler?.destroy()
    super.destroy()
  }

  /** Receives the events of its own items, and the rollover events of its chart. */
  processEvent(event: KroBaseComponentEvent, source?: unknown): void {
    if (event instanceof KroCategoryRolloverEvent) {
      if (this.Options.rolloverBehavior === 'dim') KroCategoryRolloverHandler.processEvent(event, this._peers)
      for (const section of this._scrollableSections) section.processCategoryRollover(event)
    }
    if (source === this) this.__dispatchEvent(event)
  }

  __dispatchEvent(event: KroBaseComponentEvent): void {
    KroEventDispatcher.dispatchEvent(this._callback, this._callbackObj, this, event)
  }

  __getData(): LegendData {
    return this.Data ?? {}
  }

  __getOptions(): LegendOptions {
    return this.Options
  }

  __getEventManager(): KroLegendEventManager {
    return this._eventHandler!
  }

  __getTexts(): LegendTexts {
    return this._texts
  }

  __registerObject(peer: KroLegendObjPeer): void {
    this._peers.push(peer)
  }

  __getObjects(): KroLegendObjPeer[] {
    return this._peers
  }

  __registerScrollableSection(section: KroScrollableLegend): void {
    this._scrollableSections.push(section)
  }
}
KroObj.createSubclass(KroLegend, KroContainer, 'KroLegend')

/** What a legend reads from its callback object, which may be a chart. */
interface HostChart {
  __isDataCursorEnabled?(): boolean
  _currentSeriesCategory?: unknown
}

type FocusHandlerClass = new (chart: HostChart, legend: KroLegend) => LegendFocusHandler

/** Finds the class by name, as it is part of the chart's script. */
function newFocusHandler(chart: HostChart, legend: KroLegend): LegendFocusHandler {
  return new (KroObj.owner['KroChartSeriesFocusHandler'] as FocusHandlerClass)(chart, legend)
}
