import {
  type ComponentCallback,
  type KroBaseComponentEvent,
  KroContainer,
  type KroContext,
  type KroDisplayable,
  KroObj,
  type KroPlayable,
  type KroPolygon,
  type KroRect,
} from '#toolkit'
import type { ChartData, Id } from './data/chart-data.ts'
import type { KroChartAxis } from './layout/chart-axis.ts'
import type { ChartOptions, ChartType, Partially } from './options/chart-options.ts'
import { KroChartDefaults } from './options/defaults.ts'

/** What pages use of a chart. */
export abstract class KroChart extends KroContainer {
  /** The callback hears of every event, as (event, chart). The caller puts the chart on a stage. */
  static newInstance(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: Partially<ChartOptions> | null,
  ): KroChart {
    return new KroChartImpl(context, callback, callbackObj, options)
  }

  /** Takes effect with the next `render`. */
  abstract setOptions(options?: Partially<ChartOptions> | null): void

  /** Without data the chart is drawn anew from what it has, without a size at its last one. */
  abstract render(data?: ChartData | null, width?: number, height?: number): void

  /** Hears of all that happens within the chart. */
  abstract processEvent(event: KroBaseComponentEvent, source?: unknown): void
}
KroObj.createSubclass(KroChart, KroContainer, 'KroChart')

/**
 * A chart with all that it holds. The layout and the plot area write what they have drawn into its fields; events, the
 * data cursor and animations read it from there.
 */
export class KroChartImpl extends KroChart {
  declare Options: ChartOptions
  declare Data: ChartData | undefined
  declare Width: number
  declare Height: number

  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  /** The ids of all series in the order in which the chart first saw them, by which each keeps its colour. */
  declare _seriesStyleArray: Id[]

  /** The drawing. */
  declare _container: KroContainer | undefined
  /** The drawing before it, while a transition shows both. */
  declare _oldContainer: KroContainer | undefined
  /** What the running animation takes out of the chart. */
  declare _delContainer: KroContainer | undefined
  declare _animation: KroPlayable | undefined

  declare xAxis: KroChartAxis | undefined
  declare yAxis: KroChartAxis | undefined
  declare y2Axis: KroChartAxis | undefined
  declare _plotArea: KroContainer | undefined
  /** The background of the plot area. */
  declare _plotRect: KroRect | undefined
  /** The shapes of data items: a list for each bar, and for the markers of each series or, by size, of all. */
  declare _currentMarkers: KroDisplayable[][]
  declare _currentAreas: KroPolygon[]

  constructor(
    context?: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: Partially<ChartOptions> | null,
  ) {
    super()
    if (new.target === KroChartImpl) this.Init(context!, callback, callbackObj, options)
  }

  override Init(
    context: KroContext,
    callback?: any,
    callbackObj?: unknown,
    options?: Partially<ChartOptions> | null,
  ): void {
    super.Init(context)
    this._callback = callback ?? undefined
    this._callbackObj = callbackObj
    this._seriesStyleArray = []
    this._currentMarkers = []
    this._currentAreas = []
    this.setOptions(options)
  }

  setOptions(options?: Partially<ChartOptions> | null): void {
    this.Options = KroChartDefaults.calcOptions(options)
  }

  getOptions(): ChartOptions {
    return this.Options
  }

  getType(): ChartType {
    return this.Options.chart.type
  }

  getData(): ChartData {
    return this.Data ?? {}
  }

  getSeriesStyleArray(): Id[] {
    return this._seriesStyleArray
  }

  getPlotArea(): KroContainer | undefined {
    return this._plotArea
  }

  setPlotArea(plotArea: KroContainer): void {
    this._plotArea = plotArea
  }

  /** By how much all gaps shrink: a small chart has small ones. */
  getGapRatio(): number {
    const { gapRatio } = this.Options.layout
    return gapRatio ?? Math.min(this.Width / 400, this.Height / 300, 1)
  }

  render(_data?: ChartData | null, _width?: number, _height?: number): void {}

  processEvent(_event: KroBaseComponentEvent, _source?: unknown): void {}
}
KroObj.createSubclass(KroChartImpl, KroChart, 'KroChartImpl')
