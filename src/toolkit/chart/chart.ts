import {
  type ComponentCallback,
  type KroBaseComponentEvent,
  KroContainer,
  type KroContext,
  type KroDisplayable,
  KroJSONUtils,
  KroObj,
  type KroPlayable,
  type KroPolygon,
  type KroRect,
} from '#toolkit'
import type { ChartData, Id } from './data/chart-data.ts'
import { KroChartDataUtils } from './data/data-utils.ts'
import type { KroChartObjPeer } from './interaction/logical-objects.ts'
import type { KroChartAxis } from './layout/chart-axis.ts'
import type { ChartOptions, ChartType, Partially } from './options/chart-options.ts'
import { KroChartDefaults } from './options/defaults.ts'

const TEXTS = {
  EMPTY_TEXT: 'No data to display',
  DEFAULT_GROUP_NAME: 'Group {0}',
  LABEL_SERIES: 'Series: {0}',
  LABEL_GROUP: 'Group: {0}',
  LABEL_VALUE: 'Value: {0}',
  LABEL_X: 'X: {0}',
  LABEL_Y: 'Y: {0}',
  LABEL_Z: 'Z: {0}',
  LABEL_LOW: 'Low: {0}',
  LABEL_HIGH: 'High: {0}',
}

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
  /** The logical objects of the drawing, in the order in which it was made. */
  declare _peers: KroChartObjPeer[]
  declare _plotArea: KroContainer | undefined
  /** The background of the plot area. */
  declare _plotRect: KroRect | undefined
  /** The shapes of data items: a list for each bar, and for the markers of each series or, by size, of all. */
  declare _currentMarkers: KroDisplayable[][]
  declare _currentAreas: KroPolygon[]
  declare _renderMemo: Map<string, unknown>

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
    this._peers = []
    this._currentMarkers = []
    this._currentAreas = []
    this._renderMemo = new Map()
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

  /** Keeps a copy of the data, with all filled in that the drawing needs. */
  _setData(data: ChartData): void {
    this._renderMemo.clear()
    this.Data = KroJSONUtils.clone(data)
    KroChartDataUtils.processDataObject(this)
  }

  getSeriesStyleArray(): Id[] {
    return this._seriesStyleArray
  }

  /** Keeps what is worked out for the whole drawing and read for each data item. The next render forgets it. */
  oncePerRender<Result>(name: string, workOut: () => Result): Result {
    if (!this._renderMemo.has(name)) this._renderMemo.set(name, workOut())
    return this._renderMemo.get(name) as Result
  }

  /** A text of the chart's own, in the user's language. */
  getText(name: keyof typeof TEXTS, value?: string | number): string {
    return TEXTS[name].replace('{0}', () => String(value))
  }

  getEventManager(): { associate(displayable: KroDisplayable, peer: unknown): void } {
    return { associate() {} }
  }

  isSelectionSupported(): boolean {
    return this.Options.chart.dataSelection !== 'none'
  }

  getObjects(): KroChartObjPeer[] {
    return this._peers
  }

  registerObject(peer: KroChartObjPeer): void {
    this._peers.push(peer)
  }

  clearObjects(): void {
    this._peers.length = 0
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
