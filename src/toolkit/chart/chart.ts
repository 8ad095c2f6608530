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
  type KroDisplayable,
  KroEventDispatcher,
  KroHideShowCategoryEvent,
  KroJSONUtils,
  KroLayoutUtils,
  KroObj,
  KroPaintBox,
  KroPlayable,
  type KroPolygon,
  type KroRect,
  KroRectangle,
  type KroSelectableLineMarker,
  type KroSelectablePolygon,
  KroSelectionHandler,
  type KroZOrderManager,
} from '#toolkit'
import { type DrawnChart, nextAnimation } from './animation/next-animation.ts'
import { forgetBubbleSizes } from './data/bubble-sizes.ts'
import type { ChartData, Id } from './data/chart-data.ts'
import { KroChartDataUtils } from './data/data-utils.ts'
import { KroChartTypeUtils } from './data/type-utils.ts'
import type { KroDataCursor } from './interaction/data-cursor.ts'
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

type SelectableShape = KroSelectablePolygon | KroSelectableLineMarker

/**
 * A chart with all that it holds. The layout and the plot area write what they have drawn into its fields; events, the
 * data cursor and animations read it from there. A field is undefined when the drawing has no such part.
 */
export class KroChartImpl extends KroChart implements KroZOrderManager {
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

  /** The drawing. */
  declare _container: KroContainer | undefined
  /** The drawing before it, while a transition shows both. */
  declare _oldContainer: KroContainer | undefined
  /** What is seen only while the animation runs. */
  declare _delContainer: KroContainer | undefined
  declare _animation: KroPlayable | undefined
  declare _drawn: DrawnChart | undefined
  /** Ends the wait for the chart to be shown. */
  declare _stopWaiting: (() => void) | undefined

  declare legend: KroLegend | undefined
  declare pieChart: KroPieChart | undefined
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
  /** Of the data shapes; they outlive a drawing. */
  declare _paints: KroPaintBox

  declare _dataCursor: KroDataCursor | undefined
  /** The series that the user has chosen; it lasts from drawing to drawing. */
  declare _currentSeriesCategory: Id | undefined

  /** How many shapes of the plot area stay above those that are selected or hovered. */
  declare _numFrontObjs: number
  /** The shapes that are selected or hovered, as far as others could cover them. */
  declare _shapesInFront: Set<KroDisplayable>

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
    this._numFrontObjs = 0
    this._forgetDrawing()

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
    const context = this.getContext()
    const former = this._drawn
    // What the pointer is over goes without a word.
    if (former) this.EventHandler.hideTooltip()
    this._forgetDrawing()
    forgetBubbleSizes(this)
    const container = new KroContainer(context)
    this._container = container
    this._drawWithSelection(container)
    this._startDataCursor(container)
    // Off the page until it is whole: there each new shape costs the browser more.
    this.addChild(container)

    const data = this.getData()
    const { _peers: peers, legend, pieChart } = this
    this._drawn = { container, type: this.getType(), data, peers, legend, pieChart, getData: () => data }
    const { animation, showsBoth, passing } = nextAnimation(this, former)
    if (showsBoth) {
      // Who taps what is on its way out means nothing by it.
      former!.container.setMouseEnabled(false)
      this._oldContainer = former!.container
    } else former?.container.discard()
    if (passing?.getNumChildren()) {
      this._plotArea?.addChild(passing)
      this._delContainer = passing
    }
    if (animation) {
      KroPlayable.appendOnEnd(animation, this._onAnimationEnd, this)
      this._animation = animation
      animation.play()
    }
    this._keepFocus()
    context.queueRender()
  }

  _onAnimationEnd(): void {
    this._animation = undefined
    this._oldContainer?.discard()
    this._oldContainer = undefined
    this._delContainer?.discard()
    this._delContainer = undefined
    // Shapes may have come in at full strength.
    this._keepFocus()
  }

  /** Taps on the chart and on its legend move one focus. */
  _startDataCursor(container: KroContainer): void {
    const isShown = this._plotArea && this.__isDataCursorEnabled()
    const handler = isShown ? new KroChartDCEH(this, container) : undefined
    this._dataCursor = handler?._dataCursor
    this.EventHandler.setDataCursorHandler(handler)
    this.EventHandler.setSeriesFocusHandler(handler && this.legend?.__getEventManager().SeriesFocusHandler)
  }

  /** A series that is hidden or gone loses the focus: it would leave nothing but dimmed ones. */
  _keepFocus(): void {
    const focused = this._currentSeriesCategory
    if (!this._dataCursor || !this.legend || focused === undefined) return
    if (this._shows(focused))
      KroChartSeriesFocusHandler.HighlightSeries(this, this.legend, undefined, focused)
    else this._currentSeriesCategory = undefined
  }

  /** Whether anything of the category is drawn. */
  _shows(category: unknown): boolean {
    const objects: { getCategories(): unknown[] }[] = this.pieChart?.__getSlices() ?? this.getObjects()
    return objects.some(obj => KroArrayUtils.indexOf(obj.getCategories(), category) >= 0)
  }

  /** The selection of new data counts once. After that, what was selected is so in the new drawing too. */
  _drawWithSelection(container: KroContainer): void {
    const isGiven = !!this.Data.selection
    if (isGiven) this._selectionHandler?.replaceTargets([])
    KroChartRenderer.render(this, container, new KroRectangle(0, 0, this.Width, this.Height))
    if (isGiven) this.Data.selection = undefined
    else this._selectionHandler?.replaceTargets(this.pieChart?.__getSlices() ?? this.getObjects())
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
    this._shapesInFront = new Set()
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

  setNumFrontObjs(count: number): void {
    this._numFrontObjs = count
  }

  /** Just below the shapes that stay in front of all. */
  bringToFrontOfSelection(shape: SelectableShape): void {
    this._shapesInFront.add(shape)
    moveTo(shape, (shape.getParent()?.getNumChildren() ?? 0) - this._numFrontObjs - 1)
  }

  /** Back to where it was drawn, or it would go on hiding shapes that lie above it. */
  pushToBackOfSelection(shape: SelectableShape): void {
    this._shapesInFront.delete(shape)
    const others =
      shape
        .getParent()
        ?._getChildren()
        ?.filter(other => other !== shape) ?? []
    const order = this.oncePerRender('drawing order', () => {
      const shapes = this.getObjects().flatMap(peer => peer.getDisplayables())
      return new Map(shapes.map((drawn, index) => [drawn, index]))
    })
    const isAbove = (other: KroDisplayable) =>
      this._shapesInFront.has(other) || order.get(other)! > order.get(shape)!
    const place = others.findIndex(isAbove)
    moveTo(shape, place < 0 ? others.length - this._numFrontObjs : place)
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

function moveTo(shape: KroDisplayable, place: number): void {
  const parent = shape.getParent()
  // The browser takes no press and release for a click when the element moved meanwhile.
  if (place >= 0 && parent && parent.getChildAt(place) !== shape) parent.addChildAt(shape, place)
}

function isNumber(value: number | null | undefined): value is number {
  return value != null && !Number.isNaN(value)
}
