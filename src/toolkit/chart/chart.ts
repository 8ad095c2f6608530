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
import { whenShown } from './layout/when-shown.ts'
import type { ChartOptions, ChartType, Partially } from './options/chart-options.ts'
import { KroChartDefaults } from './options/defaults.ts'
import type { KroPieChart } from './pie/pie-chart.ts'
import type { KroPieSlice } from './pie/slice.ts'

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
 * A chart with all that it holds from drawing to drawing: what the host has given, and what the user has chosen. What is
 * on screen is its drawing.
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
  /** The ids of all series in the order in which the chart first saw them, by which each keeps its colour. */
  declare _seriesStyleArray: Id[]
  declare _renderMemo: Map<string, unknown>

  /** Undefined until the chart has been drawn. */
  declare _drawing: Drawing | undefined
  declare _animation: KroPlayable | undefined
  /** What is seen only while the animation runs. */
  declare _passing: KroContainer[]
  /** Ends the wait for the chart to be shown. */
  declare _stopWaiting: (() => void) | undefined
  /** Of the data shapes; they outlive a drawing. */
  declare _paints: KroPaintBox
  /** The series that the user has chosen. */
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
    // The spark chart around it hears for it.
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

  /** Has the event manager do what the options say. */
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
    // Lists have many spark charts, and each look at the page costs as much as the drawing.
    if (isSpark && animationOnDisplay === 'none' && animationOnDataChange === 'none') this._draw()
    else this._stopWaiting = whenShown(this.getContext()._root, () => this._draw())
  }

  /** The new drawing takes the place of the old one, at once or by an animation. */
  _draw(): void {
    this._animation?.stop()
    this._renderMemo.clear()
    const former = this._drawing
    // What the pointer is over goes without a word.
    if (former) this.EventHandler.hideTooltip()
    const drawing = this._drawWithSelection(former)
    this._drawing = drawing
    this._startDataCursor(drawing)
    // Off the page until it is whole: there each new shape costs the browser more.
    this.addChild(drawing.container)

    const { animation, showsBoth, passing } = nextAnimation(this, drawing, former)
    if (showsBoth) {
      // Who taps what is on its way out means nothing by it.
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
    // Shapes may have come in at full strength.
    this._keepFocus()
  }

  /** Taps on the chart and on its legend move one focus. */
  _startDataCursor({ container, legend, plot }: Drawing): void {
    const former = this.EventHandler.DataCursorHandler
    const handler = plot && this.__isDataCursorEnabled() ? new KroChartDCEH(this, container, plot) : undefined
    this.EventHandler.setDataCursorHandler(handler)
    this.EventHandler.setSeriesFocusHandler(handler && legend?.__getEventManager().SeriesFocusHandler)
    if (former instanceof KroChartDCEH) handler?.continueFrom(former)
  }

  /** A series that is hidden or gone loses the focus: it would leave nothing but dimmed ones. */
  _keepFocus(): void {
    const focused = this._currentSeriesCategory
    if (!this.EventHandler.DataCursorHandler || !this.legend || focused === undefined) return
    if (this._shows(focused))
      KroChartSeriesFocusHandler.HighlightSeries(this, this.legend, undefined, focused)
    else this._currentSeriesCategory = undefined
  }

  /** Whether anything of the category is drawn. */
  _shows(category: unknown): boolean {
    return selectablesOf(this._drawing).some(obj => KroArrayUtils.indexOf(obj.getCategories(), category) >= 0)
  }

  /** The selection of new data counts once. After that, what was selected is so in the new drawing too. */
  _drawWithSelection(former: Drawing | undefined): Drawing {
    const isGiven = !!this.Data.selection
    if (isGiven) this._selectionHandler?.forget()
    const drawing = KroChartRenderer.render(this, former)
    if (isGiven) this.Data.selection = undefined
    this._selectionHandler?.replaceTargets(selectablesOf(drawing))
    return drawing
  }

  /** Keeps a copy of the data, with all filled in that the drawing needs. */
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
      // Where nothing may be hidden, the new legend says so.
      this.render()
      return
    }
    if (event instanceof KroCategoryRolloverEvent && rolloverBehavior === 'dim') {
      // Nothing stands out while the pointer is over the name of a hidden series.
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

  /** Keeps what is worked out for the whole drawing and read for each data item. The next render forgets it. */
  oncePerRender<Result>(name: string, workOut: () => Result): Result {
    if (!this._renderMemo.has(name)) this._renderMemo.set(name, workOut())
    return this._renderMemo.get(name) as Result
  }

  /** By itself it comes where fingers read values off lines, and a tap selects nothing. */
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

  /** A drawing that is still to be seen stays whole until its element goes. */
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

/** What a user can point at: data items and series, or slices. */
function selectablesOf(drawing: Drawing | undefined): readonly (KroChartObjPeer | KroPieSlice)[] {
  return drawing?.pie?.__getSlices() ?? drawing?.plot?.objects ?? []
}

function isNumber(value: number | null | undefined): value is number {
  return value != null && !Number.isNaN(value)
}
