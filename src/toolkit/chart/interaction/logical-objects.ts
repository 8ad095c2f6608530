import { type KroDisplayable, KroObj, KroPolygonUtils, type KroRectangle } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { type ChartSeries, type Id, recordOf, type SeriesType } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroChartTooltipUtils } from '../text/tooltip-utils.ts'

/** What the host is told of a data item. Series and group name it; its own id may be missing. */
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

/** Has states that can be shown: the selectable shapes. */
type Answering = Partial<Record<'showHoverEffect' | 'hideHoverEffect', () => void>> & {
  setSelected?(selected: boolean): void
}

/**
 * The data item behind a shape, or, behind a line or an area, the series. Ids are those of the render that drew the
 * shape; tips and styles are read from what the chart holds now.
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

  /** Makes the logical object of a new shape. That of a data item has corners, as x and y. */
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

  /** Where the data item stands in the plot area, whatever an animation shows; undefined for a whole series. */
  getBox(): KroRectangle | undefined {
    return this._corners && KroPolygonUtils.getDimensions(this._corners)
  }

  /** Null for what stands for a whole series. */
  getId(): KroChartDataItem | null {
    if (this._series === null || this._group === null) return null
    return new KroChartDataItem(this._dataItemId, this._series, this._group)
  }

  /** Where the data name their items, each is the same wherever it stands in new data. */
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
