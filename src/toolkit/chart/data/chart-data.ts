/**
 * The data of a chart. The chart keeps a copy of the caller's record, in which `prepareData` has filled in what is
 * missing and converted values to numbers. Properties that start with an underscore are internal.
 */
export interface ChartData {
  title?: string
  /** Shown only with a title. */
  subtitle?: string
  footnote?: string
  /**
   * `enabled`: the groups are times, in milliseconds. `mixedFrequency`: each data item has its own time as its `x`, and
   * nothing is stacked.
   */
  timeAxisType?: 'disabled' | 'enabled' | 'mixedFrequency'
  groups?: ChartGroup[]
  /** The first is at the bottom of a stack. In a pie, each series is a slice. */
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
  /** Defaults to the name, or else to the index. */
  id?: Id
  name?: string
  /** One item for each group. Lines continue across holes in the list. */
  data?: DataItem[]
  /** Used only in a combination chart. */
  type?: SeriesType | 'auto'
  assignedToY2?: boolean
  /** How far the slice should be pulled out, in pixels. */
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

/** A plain value or a record. Null means that the series has no value for this group. */
export type DataItem = number | null | DataItemRecord

export interface DataItemRecord extends ItemStyle {
  /** The value. */
  y?: number | null
  /** A number or a time. Without it, the item is placed at its group. */
  x?: number | null
  /** The value that determines the size of a bubble. */
  z?: number | null
  id?: Id
  /** Replaces the generated tooltip. */
  tooltip?: string
  /** The categories that the item belongs to, besides its series. */
  categories?: Id[]
  /** Reported when the user taps the item. */
  action?: string
  /** Half the size of a bubble, in units of the axes. */
  _xAxisRadius?: number
  _yAxisRadius?: number
}

/** Returns the item if it is a record. A plain value has no properties of its own. */
export function recordOf(item: DataItem | undefined): DataItemRecord | undefined {
  return typeof item === 'object' ? (item ?? undefined) : undefined
}

/** Identifies a data item by its id, or by series and group. */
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
  /** In front of the data or, by default, behind them. */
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

/** A section that the caller adds. Its items have the format of the legend. */
export interface ChartLegendSection {
  title?: string
  items?: { id?: Id; visibility?: Visibility; [key: string]: unknown }[]
}
