import { type KroDisplayable, KroObj, KroPolygonUtils, type KroRectangle } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { type ChartSeries, type Id, recordOf, type SeriesType } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroChartTooltipUtils } from '../text/tooltip-utils.ts'

/** A data item as the host sees it. Series and group identify it; its own id may be missing. */
export class KroChartDataItem extends KroObj {
  declare _id: Id | undefined
  declare _series: Id
  declare _group: Id

  constructor(id: Id | undefined, series: Id, group: Id) {
    super()
    this._id = id
    this._series = series
    this._group = group
  }

  getId(): Id | undefined {
    return this._id
  }

  getSeries(): Id {
    return this._series
  }

  getGroup(): Id {
    return this._group
  }

  equals(other?: KroChartDataItem | null): boolean {
    return !!other && other._series === this._series && other._group === this._group
  }
}
KroObj.createSubclass(KroChartDataItem, KroObj, 'KroChartDataItem')

/** A shape that may be able to show that it is hovered or selected. */
type Answering = Partial<Record<'showHoverEffect' | 'hideHoverEffect', () => void>> & {
  setSelected?(selected: boolean): void
}

/**
 * The logical object of a shape: its data item or, for a line or an area, the series. Ids are those of the render that
 * drew the shape; tooltips and styles are read from the current data of the chart.
 */
export class KroChartObjPeer extends KroObj {
  declare _chart: KroChartImpl
  declare _displayables: KroDisplayable[]
  declare _seriesIndex: number
  declare _series: Id | null
  declare _groupIndex: number
  declare _group: Id | null
  declare _categories: Id[]
  declare _dataItemId: Id | undefined
  declare _action: string | undefined
  declare _isSelected: boolean
  declare _corners: number[] | undefined

  constructor(chart: KroChartImpl, displayables: KroDisplayable[], seriesIndex = -1, groupIndex = -1) {
    super()
    const item = KroChartDataUtils.getDataItem(chart, seriesIndex, groupIndex)
    const { id, action, categories = [] } = recordOf(item) ?? {}
    this._chart = chart
    this._displayables = displayables
    this._seriesIndex = seriesIndex
    this._series = KroChartDataUtils.getSeries(chart, seriesIndex)
    this._groupIndex = groupIndex
    this._group = KroChartDataUtils.getGroup(chart, groupIndex)
    this._categories = this._series === null ? categories : [this._series, ...categories]
    this._dataItemId = id
    this._action = action
    this._isSelected = false
  }

  /** Creates the logical object of a new shape. A data item needs `corners`, a flat list of x and y coordinates. */
  static associate(
    displayable: KroDisplayable,
    chart: KroChartImpl,
    seriesIndex?: number,
    groupIndex?: number,
    corners?: number[],
  ): KroChartObjPeer {
    const peer = new KroChartObjPeer(chart, [displayable], seriesIndex, groupIndex)
    peer._corners = corners
    chart.getEventManager().associate(displayable, peer)
    return peer
  }

  /** Returns the final position of the data item in the plot area, even during an animation; undefined for a series. */
  getBox(): KroRectangle | undefined {
    return this._corners && KroPolygonUtils.getDimensions(this._corners)
  }

  /** Returns null for a whole series. */
  getId(): KroChartDataItem | null {
    if (this._series === null || this._group === null) return null
    return new KroChartDataItem(this._dataItemId, this._series, this._group)
  }

  /**
   * Identifies the object across renders. An item with its own id is recognized even when it moves to another group.
   */
  getKey(): unknown {
    return this._dataItemId === undefined ? this.getId() : JSON.stringify([this._series, this._dataItemId])
  }

  getDataItemId(): Id | undefined {
    return this._dataItemId
  }

  getSeries(): Id | null {
    return this._series
  }

  getSeriesIndex(): number {
    return this._seriesIndex
  }

  getGroup(): Id | null {
    return this._group
  }

  getGroupIndex(): number {
    return this._groupIndex
  }

  getAction(): string | undefined {
    return this._action
  }

  getChart(): KroChartImpl {
    return this._chart
  }

  getSeriesType(): SeriesType | 'auto' {
    return KroChartStyleUtils.getSeriesType(this._chart, this._seriesIndex)
  }

  getSeriesItem(): ChartSeries | undefined {
    return KroChartDataUtils.getSeriesItem(this._chart, this._seriesIndex)
  }

  getDatatip(): string | undefined {
    return (
      KroChartTooltipUtils.getDatatip(null, this._chart, this._seriesIndex, this._groupIndex) ?? undefined
    )
  }

  getDatatipColor(): string {
    return KroChartTooltipUtils.getDatatipColor(this._chart, this._seriesIndex, this._groupIndex)
  }

  isSelectable(): boolean {
    return this._chart.isSelectionSupported() && this.getId() !== null
  }

  isSelected(): boolean {
    return this._isSelected
  }

  setSelected(isSelected: boolean): void {
    this._isSelected = isSelected
    for (const displayable of this._displayables as Answering[]) displayable.setSelected?.(isSelected)
  }

  showHoverEffect(): void {
    for (const displayable of this._displayables as Answering[]) displayable.showHoverEffect?.()
  }

  hideHoverEffect(): void {
    for (const displayable of this._displayables as Answering[]) displayable.hideHoverEffect?.()
  }

  getDisplayables(): KroDisplayable[] {
    return this._displayables
  }

  getCategories(): Id[] {
    return this._categories
  }
}
KroObj.createSubclass(KroChartObjPeer, KroObj, 'KroChartObjPeer')
