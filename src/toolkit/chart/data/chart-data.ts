/**
 * What a chart shows. The chart keeps a copy of the caller's record, in which `prepareData` has filled in what is
 * missing and made numbers of all that reads as one. The names that begin with an underline are the chart's own.
 */
export interface ChartData {
  title?: string
  /** Drawn only with a title. */
  subtitle?: string
  footnote?: string
  /**
   * `enabled`: the groups are times, in milliseconds. `mixedFrequency`: each data item has a time of its own as its
   * `x`; nothing is stacked then.
   */
  timeAxisType?: 'disabled' | 'enabled' | 'mixedFrequency'
  groups?: ChartGroup[]
  /** The first lies at the bottom of a stack. In a pie each series is a slice. */
  series?: (ChartSeries | null)[]
  selection?: ChartSelectionItem[]
  xAxis?: ChartAxisData
  yAxis?: ChartAxisData
  y2Axis?: ChartAxisData
  legend?: ChartLegendData
  /** The categories that the user has hidden, besides series. */
  _hiddenCategories?: Id[]
}

/** The number 7 and the text "7" name the same series. */
export type Id = string | number

/** A text or number is its own id and label. */
export type ChartGroup = Id | { name?: string; id?: Id } | null

export interface ChartSeries extends SeriesStyle {
  /** Without one the name serves, else the place in the list. */
  id?: Id
  name?: string
  /** By group. */
  data?: DataItem[]
  /** Counts in a combination chart. */
  type?: SeriesType | 'auto'
  assignedToY2?: boolean
  /** How many pixels a slice is to be pulled out. */
  pieSliceExplode?: number | string
  displayInLegend?: 'on' | 'off'
  visibility?: Visibility
}

export type SeriesType = 'bar' | 'line' | 'area'
export type Visibility = 'visible' | 'hidden'

interface SeriesStyle extends ItemStyle {
  markerColor?: string
  lineWidth?: number
  lineStyle?: string
}

interface ItemStyle {
  color?: string
  borderColor?: string
  markerShape?: string
  markerSize?: number
  markerDisplayed?: boolean
}

/** A value alone, or a record. Null: the series has no value at this group. */
export type DataItem = number | null | DataItemRecord

export interface DataItemRecord extends ItemStyle {
  /** The value. */
  y?: number | null
  /** A number or a time; without one the item stands at its group. */
  x?: number | null
  /** What the size of a bubble tells. */
  z?: number | null
  id?: Id
  /** Stands for the whole tip. */
  tooltip?: string
  /** What the item belongs to besides its series. */
  categories?: Id[]
  /** Reported when the user taps the item. */
  action?: string
  /** Half the size of a bubble, in units of the axes. */
  _xAxisRadius?: number
  _yAxisRadius?: number
}

/** All that an item says; a value alone says no more. */
export function recordOf(item: DataItem | undefined): DataItemRecord | undefined {
  return typeof item === 'object' ? (item ?? undefined) : undefined
}

/** Names a data item by its id, or by series and group. */
export interface ChartSelectionItem {
  id?: Id
  series?: Id
  group?: Id
}

export interface ChartAxisData {
  title?: string
  referenceObjects?: ReferenceObject[]
}

/** A line at a value, or an area between two. */
export interface ReferenceObject {
  type?: 'line' | 'area'
  /** Over the data or, by default, behind them. */
  location?: 'front' | 'back'
  /** Without a colour the object is not drawn. */
  color?: string
  text?: string
  tooltip?: string
  lineValue?: number
  lowValue?: number
  highValue?: number
  lineWidth?: number
  lineStyle?: string
  displayInLegend?: 'on' | 'off'
}

export interface ChartLegendData {
  title?: string
  referenceObjectTitle?: string
  sections?: ChartLegendSection[]
}

/** A section of the caller's own; the legend says what an item is. */
export interface ChartLegendSection {
  title?: string
  items?: { id?: Id; visibility?: Visibility; [key: string]: unknown }[]
}
