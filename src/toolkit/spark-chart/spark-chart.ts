import type { KroChart } from '#chart'
import {
  type ComponentCallback,
  KroContainer,
  type KroContext,
  KroEventManager,
  KroJSONUtils,
  KroObj,
  KroRect,
  KroSimpleObjPeer,
  KroSolidFill,
} from '#toolkit'
import {
  KroSparkChartDefaults,
  type SparkChartData,
  type SparkChartOptions,
  type SparkChartUserOptions,
} from './options.ts'
import { KroSparkChartRenderer } from './renderer.ts'
import { toChartOptions } from './to-chart.ts'

type SparkChartArgs = [
  context?: KroContext,
  callback?: ComponentCallback | null,
  callbackObj?: unknown,
  options?: SparkChartUserOptions | null,
]

/** A trend that fits into a line of text. An inner chart draws it, and there is one tooltip for all of it. */
export class KroSparkChart extends KroContainer {
  declare _options: SparkChartOptions
  /** A copy of the caller's record. */
  declare _data: SparkChartData | undefined
  declare _chart: KroChart
  /** Covers the whole chart, once there has been a tooltip. */
  declare _tooltipMask: KroRect | undefined
  declare _tip: KroSimpleObjPeer | undefined
  declare _eventHandler: KroEventManager | undefined

  static newInstance(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: SparkChartUserOptions | null,
  ): KroSparkChart {
    return new KroSparkChart(context, callback, callbackObj, options)
  }

  constructor(...args: SparkChartArgs) {
    super()
    if (new.target === KroSparkChart) this.Init(...(args as Required<SparkChartArgs>))
  }

  /** A spark chart sends no events. */
  override Init(
    context: KroContext,
    _callback?: ComponentCallback | null,
    _callbackObj?: unknown,
    options?: SparkChartUserOptions | null,
  ): void {
    super.Init(context)
    this.setOptions(options)
    // Found by name, as its script may be loaded after this one.
    const Chart = KroObj.owner.KroChart as typeof KroChart
    this._chart = Chart.newInstance(context, undefined, undefined, toChartOptions(this._options))
    this.addChild(this._chart)
    this.setId(`sparkChart1000${Math.floor(Math.random() * 10_000)}`)
  }

  /** Derives the id of the inner chart. */
  override setId(id: string): void {
    super.setId(id)
    this._chart.setId(`${id}chart`)
  }

  /** Takes effect with the next `render`. */
  setOptions(options?: SparkChartUserOptions | null): void {
    this._options = KroSparkChartDefaults.calcOptions(options)
    this._chart?.setOptions(toChartOptions(this._options))
  }

  /** Renders the chart. Without data, it shows the last ones. */
  render(data: SparkChartData | null | undefined, width: number, height: number): void {
    if (data) this._data = KroJSONUtils.clone(data)
    KroSparkChartRenderer.render(this, width, height)
    const { tooltip } = this.__getData()
    if (tooltip) this._tooltipMask ??= this._newTooltipMask()
    this._tooltipMask?.setWidth(width)
    this._tooltipMask?.setHeight(height)
    this._tip?.setDatatip(tooltip ?? undefined)
    this._tip?.setDatatipColor(this._options.color)
    this._context.queueRender()
  }

  _newTooltipMask(): KroRect {
    const mask = new KroRect(this._context, 0, 0, 0, 0)
    mask.setFill(new KroSolidFill('#FFFFFF', 0.0001))
    this.addChild(mask)
    this._tip = new KroSimpleObjPeer()
    this._eventHandler = new KroEventManager(this._context)
    this._eventHandler.addListeners(this)
    this._eventHandler.associate(mask, this._tip)
    return mask
  }

  /** Stops animations and input. A chart that is still on the page stays visible until its element is removed. */
  override destroy(): void {
    this._chart.destroy()
    this._eventHandler?.destroy()
    if (!this.isOnStage()) super.destroy()
  }

  __getChart(): KroChart {
    return this._chart
  }

  __getData(): SparkChartData {
    return this._data ?? {}
  }

  __getOptions(): SparkChartOptions {
    return this._options
  }
}
KroObj.createSubclass(KroSparkChart, KroContainer, 'KroSparkChart')
