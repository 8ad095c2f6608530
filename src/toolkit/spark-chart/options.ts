import type { ReferenceObject } from '#chart'
import { KroJSONUtils, KroObj } from '#toolkit'

/** How a spark chart looks. Colours are CSS colours. */
export interface SparkChartOptions {
  type: 'line' | 'area' | 'bar' | 'floatingBar'
  color: string
  /** A colour gives the first, last, highest or lowest item a marker. */
  firstColor: string | null
  lastColor: string | null
  highColor: string | null
  lowColor: string | null
  /** "none" leaves an area without its gradient. */
  visualEffects: string
  emptyText: string | null
  /** With "on" all count from zero, as bars and areas always do. */
  axisScaledFromBaseline: 'on' | 'off'
  /** `pixel` puts bars on whole pixels. */
  barSpacing: 'subpixel' | 'pixel'
  /** `none`, the name of a transition, or `auto` for the chart's own animation. */
  animationOnDisplay: string
  animationOnDataChange: string
  /** In milliseconds; by itself that of a chart. */
  animationDuration?: number
  __defaultMarkerSize: number
}

/** What a caller gives: any part of the options. */
export type SparkChartUserOptions = { [Key in keyof SparkChartOptions]?: SparkChartOptions[Key] | null }

export interface SparkChartData {
  /** In the order of drawing. Null leaves a gap. */
  items?: (number | SparkItem | null)[] | null
  referenceObjects?: ReferenceObject[] | null
  /** "enabled" places the items by their dates. So does one that has a date. */
  timeAxisType?: string | null
  /** Shows for the whole chart. */
  tooltip?: string | null
}

export interface SparkItem {
  value?: number | null
  /** In milliseconds. */
  date?: number | null
  markerDisplayed?: boolean | 'true' | 'false' | null
  color?: string | null
  /** Where a floating bar begins; by itself at zero. */
  floatValue?: number | null
}

const VERSION_1: SparkChartOptions = {
  type: 'line',
  animationOnDisplay: 'none',
  animationOnDataChange: 'none',
  emptyText: null,
  color: '#666699',
  firstColor: null,
  lastColor: null,
  highColor: null,
  lowColor: null,
  visualEffects: 'auto',
  axisScaledFromBaseline: 'off',
  barSpacing: 'subpixel',
  __defaultMarkerSize: 5,
}

export const KroSparkChartDefaults = {
  VERSION_1,

  /** The caller's options over the defaults, as a new record. */
  calcOptions: (userOptions?: SparkChartUserOptions | null): SparkChartOptions =>
    KroJSONUtils.merge(userOptions, VERSION_1) as SparkChartOptions,
}
KroObj.createSubclass(KroSparkChartDefaults, KroObj, 'KroSparkChartDefaults')
