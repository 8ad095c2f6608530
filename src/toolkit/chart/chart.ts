import { KroChartBundle } from '#axis'
import type { KroChartSeriesRolloverHandler, KroLegend } from '#legend'
import {
  type ComponentCallback,
  KroAgent,
  KroArrayUtils,
  type KroBaseComponentEvent,
  KroCategoryRolloverEvent,
  KroCategoryRolloverHandler,
  KroContainer,
  type KroContext,
  KroEventDispatcher,
  KroHideShowCategoryEvent,
  KroJSONUtils,
  KroLayoutUtils,
  KroObj,
  KroPaintBox,
  KroPlayable,
  KroRectangle,
  KroSelectionHandler,
  KroWhenShown,
} from '#toolkit'
import { nextAnimation } from './animation/next-animation.ts'
import type { ChartData, Id } from './data/chart-data.ts'
import { KroChartDataUtils } from './data/data-utils.ts'
import { KroChartTypeUtils } from './data/type-utils.ts'
import type { Drawing } from './drawing.ts'
import { KroChartDCEH } from './interaction/data-cursor-handler.ts'
import { KroChartEventManager } from './interaction/event-manager.ts'
import type { KroChartObjPeer } from './interaction/logical-objects.ts'
import { KroChartSeriesFocusHandler } from './interaction/series-focus.ts'
import { KroChartEventUtils } from './interaction/visibility.ts'
import type { KroChartAxis } from './layout/chart-axis.ts'
import { KroChartRenderer } from './layout/chart-renderer.ts'
import type { ChartOptions, ChartType, Partially } from './options/chart-options.ts'
import { KroChartDefaults } from './options/defaults.ts'
import type { KroPieChart } from './pie/pie-chart.ts'
import type { KroPieSlice } from './pie/slice.ts'

/** The public API of a chart. */
export abstract class KroChart extends KroContainer {
  /** Creates a chart, which the caller adds to a stage. The callback receives every event, as `(event, chart)`. */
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

  /** Renders the chart. Data and size that are not given stay as they were. */
  abstract render(data?: ChartData | null, width?: number, height?: number): void

  /** Receives the events of the chart and its parts. */
  abstract processEvent(event: KroBaseComponentEvent, source?: unknown): void
}
KroObj.createSubclass(KroChart, KroContainer, 'KroChart')

/**
 * Holds what outlasts a single drawing: the options and data from the host, and the choices of the user. What is on
 * screen is the current {@link Drawing}.
 */
export class KroChartImpl extends KroChart {
  declare Options: ChartOptions
  declare Bundle: KroChartBundle
  declare EventHandler: KroChartEventManager
  declare Data: ChartData
  declare Width: number
  declare Height: number

  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  declare _selectionHandler: KroSelectionHandler | undefined
  /** The ids of series, by the index of the colour and shape that each keeps when other series are added or removed. */
  declare _seriesStyleArray: Id[]
  declare _renderMemo: Map<string, unknown>

  /** Undefined until the chart has been drawn. */
  declare _drawing: Drawing | undefined
  declare _animation: KroPlayable | undefined
  /** Containers that are shown only while the animation runs. */
  declare _passing: KroContainer[]
  /** Stops waiting for the chart to become visible. */
  declare _stopWaiting: (() => void) | undefined
  /** The paints of the data shapes. They are reused by the next drawing. */
  declare _paints: KroPaintBox
  /** The series in focus. */
  declare _currentSeriesCategory: Id | undefined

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
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: Partially<ChartOptions> | null,
  ): void {
    super.Init(context)
    this.setId(`chart1000${Math.floor(Math.random() * 10_000)}`)
    this._callback = callback ?? undefined
    this._callbackObj = callbackObj
    this.setOptions(options)
    this.Bundle = new KroChartBundle()
    this.Data = {}
    this.Width = 0
    this.Height = 0
    this._seriesStyleArray = []
    this._renderMemo = new Map()
    this._passing = []

    this.EventHandler = new KroChartEventManager(this)
    // A spark chart listens to events itself.
    if (!this.Options.chart.__spark) this.EventHandler.addListeners(this)
    this._followBehavior()
  }

  setOptions(options?: Partially<ChartOptions> | null): void {
    this.Options = KroChartDefaults.calcOptions(options)
    this._paints = new KroPaintBox()
    if (!this.getContext().supportsAnimation()) {
      this.Options.chart.animationOnDisplay = 'none'
      this.Options.chart.animationOnDataChange = 'none'
    }
    if (this.EventHandler) this._followBehavior()
  }

  /** Configures the event manager according to the options. */
  _followBehavior(): void {
    const { dataSelection, rolloverBehavior } = this.Options.chart
    const Handler = KroObj.owner.KroChartSeriesRolloverHandler as typeof KroChartSeriesRolloverHandler
    const rolloverHandler = rolloverBehavior === 'dim' ? new Handler(this, this.EventHandler) : undefined
    this.EventHandler.setSeriesRolloverHandler(rolloverHandler)
    const selectionType = KroSelectionHandler.typeOf(dataSelection)
    if (selectionType === this._selectionHandler?.getType()) return
    this._selectionHandler = selectionType ? new KroSelectionHandler(selectionType) : undefined
    this.EventHandler.setSelectionHandler(this._selectionHandler)
  }

  render(data?: ChartData | null, width?: number, height?: number): void {
    if (data) this._setData(data)
    if (isNumber(width) && isNumber(height)) {
      this.Width = width
      this.Height = height
    }
    const touchRegion = new KroRectangle(0, 0, Math.trunc(this.Width), Math.trunc(this.Height))
    this.EventHandler.setTouchRegionBounds(touchRegion)
    this._stopWaiting?.()
    if (this.Width <= 0 || this.Height <= 0) return
    const { __spark: isSpark, animationOnDisplay, animationOnDataChange } = this.Options.chart
    // Lists have many spark charts, and checking whether one is visible costs as much as drawing it.
    if (isSpark && animationOnDisplay === 'none' && animationOnDataChange === 'none') this._draw()
    else this._stopWaiting = KroWhenShown(this.getContext()._root, () => this._draw())
  }

  /** Replaces the old drawing with a new one, at once or with an animation. */
  _draw(): void {
    this._animation?.stop()
    this._renderMemo.clear()
    const former = this._drawing
    // Removing a shape from under the pointer fires no event, so its tooltip would stay.
    if (former) this.EventHandler.hideTooltip()
    const drawing = this._drawWithSelection(former)
    this._drawing = drawing
    this._startDataCursor(drawing)
    // Attached only when complete, as the browser takes longer to add shapes to the page one by one.
    this.addChild(drawing.container)

    const { animation, showsBoth, passing } = nextAnimation(this, drawing, former)
    if (showsBoth) {
      // Taps on a drawing that is leaving are ignored.
      former!.container.setMouseEnabled(false)
      this._passing.push(former!.container)
    } else former?.container.discard()
    if (passing?.getNumChildren()) {
      drawing.plot?.area.addChild(passing)
      this._passing.push(passing)
    }
    if (animation) {
      KroPlayable.appendOnEnd(animation, this._onAnimationEnd, this)
      this._animation = animation
      animation.play()
    }
    this._keepFocus()
    this.getContext().queueRender()
  }

  _onAnimationEnd(): void {
    this._animation = undefined
    for (const container of this._passing) container.discard()
    this._passing = []
    // Shapes that faded in end at full opacity, including those to be dimmed.
    this._keepFocus()
  }

  /** Creates the data cursor, if enabled. The chart shares the focus handler of its legend, so both have one focus. */
  _startDataCursor({ container, legend, plot }: Drawing): void {
    const former = this.EventHandler.DataCursorHandler
    const handler = plot && this.__isDataCursorEnabled() ? new KroChartDCEH(this, container, plot) : undefined
    this.EventHandler.setDataCursorHandler(handler)
    this.EventHandler.setSeriesFocusHandler(handler && legend?.__getEventManager().SeriesFocusHandler)
    if (former instanceof KroChartDCEH) handler?.continueFrom(former)
  }

  /**
   * Highlights the focused series again. A series that is hidden or gone loses the focus, as all others would be dim.
   * So does any series once the chart has no data cursor or no legend, as the user could no longer end the focus.
   */
  _keepFocus(): void {
    const focused = this._currentSeriesCategory
    if (focused === undefined) return
    if (this.EventHandler.SeriesFocusHandler && this._shows(focused))
      KroChartSeriesFocusHandler.HighlightSeries(this, this.legend!, undefined, focused)
    else this._currentSeriesCategory = undefined
  }

  /** Whether anything of the category is drawn. */
  _shows(category: unknown): boolean {
    return selectablesOf(this._drawing).some(obj => KroArrayUtils.indexOf(obj.getCategories(), category) >= 0)
  }

  /** Draws the chart and selects again what was selected. The selection given with new data is applied only once. */
  _drawWithSelection(former: Drawing | undefined): Drawing {
    const isGiven = !!this.Data.selection
    if (isGiven) this._selectionHandler?.forget()
    const drawing = KroChartRenderer.render(this, former)
    if (isGiven) this.Data.selection = undefined
    this._selectionHandler?.replaceTargets(selectablesOf(drawing))
    return drawing
  }

  /** Stores a copy of the data and fills in what the drawing needs. */
  _setData(data: ChartData): void {
    this._renderMemo.clear()
    this.Data = KroJSONUtils.clone(data)
    KroChartDataUtils.processDataObject(this)
  }

  processEvent(event: KroBaseComponentEvent, source?: unknown): void {
    const { hideAndShowBehavior, rolloverBehavior } = this.Options.chart
    if (event instanceof KroHideShowCategoryEvent && hideAndShowBehavior !== 'none') {
      const isHiding = event.getType() === KroHideShowCategoryEvent.TYPE_HIDE
      KroChartEventUtils.setVisibility(this, event.getCategory() as Id, isHiding ? 'hidden' : 'visible')
      // Even if nothing could be hidden: the legend has already marked the series and must be drawn again.
      this.render()
      return
    }
    if (event instanceof KroCategoryRolloverEvent && rolloverBehavior === 'dim') {
      // The legend item of a hidden series highlights nothing.
      if (event.getType() === KroCategoryRolloverEvent.TYPE_OUT || this._shows(event.getCategory())) {
        KroCategoryRolloverHandler.processEvent(event, this.getObjects())
        this.pieChart?.processEvent(event)
      }
      if (this.legend !== source) this.legend?.processEvent(event, source)
    }
    this.__dispatchEvent(event)
  }

  __dispatchEvent(event: KroBaseComponentEvent): void {
    KroEventDispatcher.dispatchEvent(this._callback, this._callbackObj, this, event)
  }

  /** Caches a value that is computed once per drawing but read for each data item. The next render clears it. */
  oncePerRender<Result>(name: string, workOut: () => Result): Result {
    if (!this._renderMemo.has(name)) this._renderMemo.set(name, workOut())
    return this._renderMemo.get(name) as Result
  }

  /** By default, only line and area charts on touch devices have a data cursor, and only if taps select nothing. */
  __isDataCursorEnabled(): boolean {
    const { dataCursor, dataSelection } = this.Options.chart
    if (KroChartTypeUtils.isPie(this)) return false
    if (dataCursor !== 'auto') return dataCursor === 'on'
    const hasLines = KroChartTypeUtils.isLine(this) || KroChartTypeUtils.isArea(this)
    return hasLines && dataSelection === 'none' && KroAgent.getAgent().isTouchDevice()
  }

  getOptions(): ChartOptions {
    return this.Options
  }

  getType(): ChartType {
    return this.Options.chart.type
  }

  getData(): ChartData {
    return this.Data
  }

  getBundle(): KroChartBundle {
    return this.Bundle
  }

  /** Returns one of the chart's own texts in the user's language. */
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

  getObjects(): readonly KroChartObjPeer[] {
    return this._drawing?.plot?.objects ?? []
  }

  getPlotArea(): KroContainer | undefined {
    return this._drawing?.plot?.area
  }

  get legend(): KroLegend | undefined {
    return this._drawing?.legend
  }

  get pieChart(): KroPieChart | undefined {
    return this._drawing?.pie
  }

  get xAxis(): KroChartAxis | undefined {
    return this._drawing?.axes?.x
  }

  get yAxis(): KroChartAxis | undefined {
    return this._drawing?.axes?.y
  }

  get y2Axis(): KroChartAxis | undefined {
    return this._drawing?.axes?.y2
  }

  getGapRatio(): number {
    return KroLayoutUtils.getGapRatio(this.Options.layout.gapRatio, this.Width, this.Height)
  }

  /** Stops animations and input. A chart that is still on the page stays visible until its element is removed. */
  override destroy(): void {
    this._stopWaiting?.()
    this._animation?.stop(true)
    this.EventHandler.destroy()
    this.legend?.__getEventManager().destroy()
    for (const axis of [this.xAxis, this.yAxis, this.y2Axis]) axis?._eventManager?.destroy()
    if (!this.isOnStage()) super.destroy()
  }
}
KroObj.createSubclass(KroChartImpl, KroChart, 'KroChartImpl')

type TextName = {
  [Name in keyof typeof KroChartBundle]: (typeof KroChartBundle)[Name] extends string ? Name : never
}[keyof typeof KroChartBundle] &
  string

/** Returns the logical objects of a drawing: data items and series, or pie slices. */
function selectablesOf(drawing: Drawing | undefined): readonly (KroChartObjPeer | KroPieSlice)[] {
  return drawing?.pie?.__getSlices() ?? drawing?.plot?.objects ?? []
}

function isNumber(value: number | null | undefined): value is number {
  return value != null && !Number.isNaN(value)
}
