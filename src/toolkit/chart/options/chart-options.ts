import type { ValueConverter } from '#axis'

export type ChartType = 'bar' | 'horizontalBar' | 'line' | 'area' | 'combo' | 'scatter' | 'bubble' | 'pie'
export type Switch = 'on' | 'off'
type Align = 'start' | 'end' | 'left' | 'center' | 'right'

/**
 * Everything about a chart except its data, with the defaults filled in. Styles are inline CSS, colours are CSS
 * colours, sizes are in pixels and times in milliseconds.
 */
export interface ChartOptions {
  chart: {
    type: ChartType
    stack: Switch
    backgroundColor: string | null
    emptyText: string | null
    dataSelection: 'none' | 'single' | 'multiple'
    /** With `withoutRescale`, the axes still cover the hidden values. */
    hideAndShowBehavior: 'none' | 'withRescale' | 'withoutRescale'
    rolloverBehavior: 'none' | 'dim'
    /** `none`, the name of a transition, or `auto` for the chart's own animation. */
    animationOnDisplay: string
    animationOnDataChange: string
    timeAxisType: string
    dataCursor: Switch | 'auto'
    dataCursorBehavior: 'auto' | 'snap' | 'smooth'
    /** Whether the chart is part of a spark chart. */
    __spark: boolean
    /** `pixel` aligns bars to whole pixels. */
    __sparkBarSpacing: 'subpixel' | 'pixel'
  }
  title: { style: string; hAlign: Align }
  subtitle: { style: string }
  footnote: { style: string; hAlign: Align }
  titleSeparator: { rendered: boolean; upperColor: string; lowerColor: string }
  xAxis: ChartAxisOptions & { timeRangeMode: string }
  yAxis: ChartAxisOptions
  y2Axis: ChartAxisOptions & {
    /** Gives the second value axis as many ticks as the first, so that both share their grid lines. */
    alignTickMarks: boolean
  }
  plotArea: { backgroundColor: string | null }
  legend: ChartLegendOptions
  styleDefaults: StyleDefaults
  layout: ChartLayoutOptions
  __layout: {
    /** Both are fractions of the width of a group. */
    maxBarWidth: number
    barGroupGap: number
  }
}

/** The axis options that the chart itself reads. The axis gets all of them. */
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

/** The legend options that the chart itself reads. The legend gets all of them except `position`. */
export interface ChartLegendOptions {
  position: 'auto' | 'none' | 'start' | 'end' | 'left' | 'right' | 'top' | 'bottom' | null
  scrolling?: 'asNeeded' | 'off'
  layout: { gapRatio: number }
  [key: string]: unknown
}

export interface StyleDefaults {
  /** A series without its own colour gets one of these, and keeps it when other series are added or removed. */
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

/** Gaps are in pixels and scaled by `getGapSize`. Maximum sizes are fractions of the remaining space. */
export interface ChartLayoutOptions {
  /** If null, gaps shrink in charts smaller than 400 by 300 pixels. */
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

/** Options as a caller gives them: any part of the tree may be missing or null. */
export type Partially<Tree> = Tree extends unknown[] | ValueConverter
  ? Tree
  : Tree extends object
    ? { [Key in keyof Tree]?: Partially<Tree[Key]> | null }
    : Tree
