import type { ReferenceObject } from '#chart'
import { KroJSONUtils, KroObj } from '#toolkit'

/** The appearance of a spark chart. Colours are CSS colours. */
export interface SparkChartOptions {
  type: 'line' | 'area' | 'bar' | 'floatingBar'
  color: string
  /** A colour adds a marker to the first, last, highest or lowest item. */
  firstColor: string | null
  lastColor: string | null
  highColor: string | null
  lowColor: string | null
  /** "none" draws an area without its gradient. */
  visualEffects: string
  emptyText: string | null
  /** With "on", the axis includes zero, as it always does for bars and areas. */
  axisScaledFromBaseline: 'on' | 'off'
  /** `pixel` aligns bars to whole pixels. */
  barSpacing: 'subpixel' | 'pixel'
  /** `none`, the name of a transition, or `auto` for the chart's own animation. */
  animationOnDisplay: string
  animationOnDataChange: string
  /** In milliseconds. Defaults to that of a chart. */
  animationDuration?: number
  __defaultMarkerSize: number
}

/** Options as a caller gives them: any of them may be missing or null. */
export type SparkChartUserOptions = { [Key in keyof SparkChartOptions]?: SparkChartOptions[Key] | null }

export interface SparkChartData {
  /** In the order of drawing. Null leaves a gap. */
  items?: (number | SparkItem | null)[] | null
  referenceObjects?: ReferenceObject[] | null
  /** "enabled" places the items by their dates. So does any item that has a date. */
  timeAxisType?: string | null
  /** The tooltip of the whole chart. */
  tooltip?: string | null
}

export interface SparkItem {
  value?: number | null
  /** In milliseconds. */
  date?: number | null
  markerDisplayed?: boolean | 'true' | 'false' | null
  color?: string | null
  /** Where a floating bar starts. Defaults to zero. */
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

  /** Returns a copy of the defaults, overridden by the caller's options. */
  calcOptions: (userOptions?: SparkChartUserOptions | null): SparkChartOptions =>
    KroJSONUtils.merge(userOptions, VERSION_1) as SparkChartOptions,
}
KroObj.createSubclass(KroSparkChartDefaults, KroObj, 'KroSparkChartDefaults')
