import { KroChartBundle } from '#axis'
import {
  type ComponentCallback,
  type KroBaseComponentEvent,
  KroCanvasContext,
  KroContainer,
  type KroContext,
  type KroDisplayable,
  KroEventDispatcher,
  type KroEventManager,
  KroHideShowCategoryEvent,
  KroJSONUtils,
  KroObj,
  type KroPlayable,
  type KroPolygon,
  type KroRect,
  KroRectangle,
  KroSelectionEffectUtils,
  KroSelectionHandler,
  KroXmlContext,
} from '#toolkit'
import type { ChartData, Id } from './data/chart-data.ts'
import { KroChartDataUtils } from './data/data-utils.ts'
import { KroChartEventManager } from './interaction/event-manager.ts'
import type { KroChartObjPeer } from './interaction/logical-objects.ts'
import { KroChartEventUtils } from './interaction/visibility.ts'
import type { KroChartAxis } from './layout/chart-axis.ts'
import { KroChartRenderer } from './layout/chart-renderer.ts'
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

/** What the chart needs of a part of the drawing that tells of series too. */
interface SeriesPart extends KroContainer {
  processEvent(event: KroBaseComponentEvent, source?: unknown): void
}

interface Legend extends SeriesPart {
  __getEventManager(): KroEventManager
}

/**
 * A chart with all that it holds. The layout and the plot area write what they have drawn into its fields; events, the
 * data cursor and animations read it from there. A field is undefined when the drawing has no such part.
 */
export class KroChartImpl extends KroChart {
  declare Options: ChartOptions
  declare Bundle: KroChartBundle
  declare EventHandler: KroChartEventManager
  declare Data: ChartData | undefined
  declare Width: number
  declare Height: number

  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  declare _selectionHandler: KroSelectionHandler | undefined
  /** The ids of all series in the order in which the chart first saw them, by which each keeps its colour. */
  declare _seriesStyleArray: Id[]
  declare _renderMemo: Map<string, unknown>

  /** The drawing. */
  declare _container: KroContainer | undefined
  /** The drawing before it, while a transition shows both. */
  declare _oldContainer: KroContainer | undefined
  /** What the running animation takes out of the chart. */
  declare _delContainer: KroContainer | undefined
  declare _animation: KroPlayable | undefined

  declare legend: Legend | undefined
  declare pieChart: SeriesPart | undefined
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

  /** How many shapes of the plot area stay above those that are selected or hovered, and how many of these there are. */
  declare _numFrontObjs: number
  declare _numSelectedObjsInFront: number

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
    this.setId(`chart1000${Math.floor(Math.random() * 10_000)}`)
    this._callback = callback ?? undefined
    this._callbackObj = callbackObj
    this.setOptions(options)
    this.Bundle = new KroChartBundle()
    this.Width = 0
    this.Height = 0
    this._seriesStyleArray = []
    this._numFrontObjs = 0
    this._forgetDrawing()

    this.EventHandler = new KroChartEventManager(this)
    this.EventHandler.addListeners(this)
    this._startSelection()
    if (context.getDocumentUtils()?.isFilterSupported() === false) {
      KroSelectionEffectUtils.DEFAULT_SEL_TYPE = KroSelectionEffectUtils.SEL_TYPE_STROKE_NO_FILTERS
    }
  }

  setOptions(options?: Partially<ChartOptions> | null): void {
    this.Options = KroChartDefaults.calcOptions(options)
    const context = this.getContext()
    if (context instanceof KroXmlContext || context instanceof KroCanvasContext) {
      this.Options.chart.animationOnDisplay = 'none'
      this.Options.chart.animationOnDataChange = 'none'
    }
  }

  render(data?: ChartData | null, width?: number, height?: number): void {
    this._animation?.stop()
    if (data) this._setData(data)
    if (isSize(width) && isSize(height)) {
      this.Width = width
      this.Height = height
    }
    if (!(this.Width > 0 && this.Height > 0)) return

    const previous = this._container
    this._forgetDrawing()
    this._container = new KroContainer(this.getContext())
    this.addChild(this._container)
    if (data?.selection) this._startSelection()
    KroChartRenderer.render(this, this._container, new KroRectangle(0, 0, this.Width, this.Height))
    this._goOnWithSelection()
    this._discard(previous)
    this.getContext().queueRender()
  }

  /** Keeps a copy of the data, with all filled in that the drawing needs. */
  _setData(data: ChartData): void {
    this._renderMemo.clear()
    this.Data = KroJSONUtils.clone(data)
    KroChartDataUtils.processDataObject(this)
  }

  /** The new drawing may lack what the old one had, and no event is to reach what is gone. */
  _forgetDrawing(): void {
    this._renderMemo = new Map()
    this.clearObjects()
    this._numSelectedObjsInFront = 0
    this._currentMarkers = []
    this._currentAreas = []
    this.legend = undefined
    this.pieChart = undefined
    this.xAxis = undefined
    this.yAxis = undefined
    this.y2Axis = undefined
    this._plotArea = undefined
    this._plotRect = undefined
  }

  /** With the drawing go its gradients, its clip paths, and the listeners of its axes and legend. */
  _discard(drawing: KroContainer | undefined): void {
    if (!drawing) return
    drawing.destroy()
    drawing.getParent()?.removeChild(drawing)
  }

  /** With nothing selected. */
  _startSelection(): void {
    const type = SELECTION_TYPES.get(this.Options.chart.dataSelection)
    this._selectionHandler = type ? new KroSelectionHandler(type) : undefined
    this.EventHandler.setSelectionHandler(this._selectionHandler)
  }

  /** What was selected is so in the new drawing, where it is still there. The selection of the data counts once. */
  _goOnWithSelection(): void {
    this._selectionHandler?.replaceTargets(this.getObjects())
    if (this.Data) this.Data.selection = undefined
  }

  processEvent(event: KroBaseComponentEvent, _source?: unknown): void {
    const isSwitch = event instanceof KroHideShowCategoryEvent
    if (isSwitch && KroChartEventUtils.getHideAndShowBehavior(this) !== 'none') {
      const isHiding = event.getType() === KroHideShowCategoryEvent.TYPE_HIDE
      KroChartEventUtils.setVisibility(this, event.getCategory() as Id, isHiding ? 'hidden' : 'visible')
      this.render()
      return
    }
    this.__dispatchEvent(event)
  }

  __dispatchEvent(event: KroBaseComponentEvent): void {
    KroEventDispatcher.dispatchEvent(this._callback, this._callbackObj, this, event)
  }

  /** Keeps what is worked out for the whole drawing and read for each data item. The next render forgets it. */
  oncePerRender<Result>(name: string, workOut: () => Result): Result {
    if (!this._renderMemo.has(name)) this._renderMemo.set(name, workOut())
    return this._renderMemo.get(name) as Result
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

  getBundle(): KroChartBundle {
    return this.Bundle
  }

  /** A text of the chart's own, in the user's language. */
  getText(name: TextName, value?: string | number): string {
    return this.Bundle.getRBString(KroChartBundle[name], value, `KroChartBundle.${name}`)
  }

  getEventManager(): KroChartEventManager {
    return this.EventHandler
  }

  getSelectionHandler(): KroSelectionHandler | undefined {
    return this._selectionHandler
  }

  isSelectionSupported(): boolean {
    return !!this._selectionHandler
  }

  getSeriesStyleArray(): Id[] {
    return this._seriesStyleArray
  }

  getObjects(): KroChartObjPeer[] {
    return this._peers
  }

  registerObject(peer: KroChartObjPeer): void {
    this._peers.push(peer)
  }

  /** A former list goes on in the hands of an animation. */
  clearObjects(): void {
    this._peers = []
  }

  getPlotArea(): KroContainer | undefined {
    return this._plotArea
  }

  setPlotArea(plotArea: KroContainer): void {
    this._plotArea = plotArea
  }

  /** By how much all gaps shrink: a small chart has small ones. */
  getGapRatio(): number {
    return this.Options.layout.gapRatio ?? Math.min(this.Width / 400, this.Height / 300, 1)
  }

  /** The drawing stays whole until its element goes. */
  override destroy(): void {
    this._animation?.stop(true)
    this.EventHandler.destroy()
    for (const part of [this.legend, this.xAxis, this.yAxis, this.y2Axis]) part?.__getEventManager().destroy()
  }
}
KroObj.createSubclass(KroChartImpl, KroChart, 'KroChartImpl')

type TextName = {
  [Name in keyof typeof KroChartBundle]: (typeof KroChartBundle)[Name] extends string ? Name : never
}[keyof typeof KroChartBundle] &
  string

const SELECTION_TYPES = new Map([
  ['single', KroSelectionHandler.TYPE_SINGLE],
  ['multiple', KroSelectionHandler.TYPE_MULTIPLE],
])

function isSize(value: number | undefined): value is number {
  return value != null && !Number.isNaN(value)
}
