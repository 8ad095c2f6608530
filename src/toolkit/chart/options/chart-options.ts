import type { ValueConverter } from '#axis'

export type ChartType = 'bar' | 'horizontalBar' | 'line' | 'area' | 'combo' | 'scatter' | 'bubble' | 'pie'
export type Switch = 'on' | 'off'
type Align = 'start' | 'end' | 'left' | 'center' | 'right'

/**
 * All about a chart that is not data, with the defaults filled in. Styles are inline CSS, colours CSS colours, sizes
 * pixels, times milliseconds.
 */
export interface ChartOptions {
  chart: {
    type: ChartType
    stack: Switch
    backgroundColor: string | null
    emptyText: string | null
    dataSelection: 'none' | 'single' | 'multiple'
    /** Without rescaling the axes still reach as far as what is hidden. */
    hideAndShowBehavior: 'none' | 'withRescale' | 'withoutRescale'
    rolloverBehavior: 'none' | 'dim'
    /** `none`, the name of a transition, or `auto` for the chart's own animation. */
    animationOnDisplay: string
    animationOnDataChange: string
    timeAxisType: string
    dataCursor: Switch | 'auto'
    dataCursorBehavior: 'auto' | 'snap' | 'smooth'
    /** The chart is the drawing of a spark chart. */
    __spark: boolean
    /** `pixel` puts bars on whole pixels. */
    __sparkBarSpacing: 'subpixel' | 'pixel'
  }
  title: { style: string; hAlign: Align }
  subtitle: { style: string }
  footnote: { style: string; hAlign: Align }
  titleSeparator: { rendered: boolean; upperColor: string; lowerColor: string }
  xAxis: ChartAxisOptions & { timeRangeMode: string }
  yAxis: ChartAxisOptions
  y2Axis: ChartAxisOptions & {
    /** Gives the second value axis the ticks of the first. */
    alignTickMarks: boolean
  }
  plotArea: { backgroundColor: string | null }
  legend: ChartLegendOptions
  styleDefaults: StyleDefaults
  layout: ChartLayoutOptions
  __layout: {
    /** Shares of the width of a group. */
    maxBarWidth: number
    barGroupGap: number
  }
}

/** What the chart itself reads of an axis; the axis gets the whole branch. */
export interface ChartAxisOptions {
  minValue: number | null
  maxValue: number | null
  majorIncrement: number | null
  minorIncrement: number | null
  scaledFromBaseline: Switch
  tickLabel?: { rendered?: boolean }
  layout: { gapRatio: number }
  [key: string]: unknown
}

/** What the chart itself reads of the legend's options; the legend gets the rest of the branch. */
export interface ChartLegendOptions {
  position: 'auto' | 'none' | 'start' | 'end' | 'left' | 'right' | 'top' | 'bottom' | null
  scrolling?: 'asNeeded' | 'off'
  layout: { gapRatio: number }
  [key: string]: unknown
}

export interface StyleDefaults {
  /** A series without a colour of its own takes the one of its place in the chart's list of series. */
  colors: string[]
  shapes: string[]
  seriesEffect: 'gradient' | 'color' | 'pattern'
  threeDEffect: Switch
  borderColor: string | null
  seriesTooltipType: 'auto' | 'none'
  groupTooltipType: 'auto' | 'none'
  valueTooltipType: 'auto' | 'none'
  animationDuration: number
  animationIndicators: 'all' | 'none'
  animationUpColor: string
  animationDownColor: string
  lineWidth: number
  lineStyle: 'solid' | 'dashed' | 'dotted'
  markerDisplayed: boolean
  markerColor: string | null
  markerShape: string
  markerSize: number
  pieFeelerColor: string
  pieLabelStyle: string
  sliceLabel: {
    position: 'outside' | 'inside' | 'none'
    style: string
    textType: 'percent' | 'text' | 'value' | 'textAndPercent'
    converter?: ValueConverter
  }
  x1Format?: ValueFormat
  y1Format?: ValueFormat
  y2Format?: ValueFormat
  zFormat?: ValueFormat
  pieValueFormat?: ValueFormat
}

export interface ValueFormat {
  converter?: ValueConverter
}

/** Gaps in pixels, which `getGapSize` scales, and sizes as shares of the space that is left. */
export interface ChartLayoutOptions {
  /** Null: gaps shrink with a chart of less than 400 by 300 pixels. */
  gapRatio: number | null
  outerGapWidth: number
  outerGapHeight: number
  titleSubtitleGapWidth: number
  titleSeparatorGap: number
  titlePlotAreaGap: number
  footnoteGap: number
  legendMaxSize: number
  legendGap: number
  axisMaxSize: number
  tickLabelGapHeight: number
  tickLabelGapWidth: number
}

/** What a caller gives: any part of a tree. */
export type Partially<Tree> = Tree extends unknown[] | ValueConverter
  ? Tree
  : Tree extends object
    ? { [Key in keyof Tree]?: Partially<Tree[Key]> | null }
    : Tree
