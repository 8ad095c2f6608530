import { KroJSONUtils, KroObj } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { ChartOptions, Partially } from './chart-options.ts'

const VERSION_1: ChartOptions = {
  chart: {
    type: 'bar',
    stack: 'off',
    backgroundColor: null,
    emptyText: null,
    dataSelection: 'none',
    hideAndShowBehavior: 'none',
    rolloverBehavior: 'none',
    animationOnDisplay: 'none',
    animationOnDataChange: 'none',
    timeAxisType: 'disabled',
    dataCursor: 'auto',
    dataCursorBehavior: 'auto',
    __spark: false,
    __sparkBarSpacing: 'subpixel',
  },
  title: { style: 'font-size: 12px; color: #003d5b; font-weight: bold', hAlign: 'start' },
  subtitle: { style: 'font-size: 12px; color: #003d5b;' },
  footnote: { style: 'font-size: 10px; color: #333333;', hAlign: 'start' },
  titleSeparator: { rendered: false, upperColor: '#74779A', lowerColor: '#FFFFFF' },
  xAxis: { ...axisDefaults(), timeRangeMode: 'explicit' },
  yAxis: axisDefaults(),
  y2Axis: { ...axisDefaults(), alignTickMarks: true },
  plotArea: { backgroundColor: null },
  legend: { position: 'auto', layout: { gapRatio: 1 } },
  styleDefaults: {
    colors: [
      '#003366',
      '#CC3300',
      '#666699',
      '#006666',
      '#FF9900',
      '#993366',
      '#99CC33',
      '#624390',
      '#669933',
      '#FFCC33',
      '#006699',
      '#EBEA79',
    ],
    shapes: ['square', 'circle', 'diamond', 'plus', 'triangleDown', 'triangleUp'],
    seriesEffect: 'gradient',
    threeDEffect: 'off',
    borderColor: null,
    seriesTooltipType: 'auto',
    groupTooltipType: 'auto',
    valueTooltipType: 'auto',
    animationDuration: 1000,
    animationIndicators: 'all',
    animationUpColor: '#0099FF',
    animationDownColor: '#FF3300',
    lineWidth: 3,
    lineStyle: 'solid',
    markerDisplayed: false,
    markerColor: null,
    markerShape: 'auto',
    markerSize: 8,
    pieFeelerColor: '#BAC5D6',
    pieLabelStyle: 'font-size: 11px; color: #003d5b; font-weight: bold',
    sliceLabel: { position: 'outside', style: 'font-size: 11px; color: #333333;', textType: 'percent' },
  },
  layout: {
    gapRatio: null,
    outerGapWidth: 10,
    outerGapHeight: 8,
    titleSubtitleGapWidth: 14,
    titleSeparatorGap: 6,
    titlePlotAreaGap: 10,
    footnoteGap: 7,
    legendMaxSize: 0.3,
    legendGap: 10,
    axisMaxSize: 0.25,
    tickLabelGapHeight: 5,
    tickLabelGapWidth: 7,
  },
  __layout: { maxBarWidth: 0.5, barGroupGap: 0.25 },
}

function axisDefaults() {
  return {
    minValue: null,
    maxValue: null,
    majorIncrement: null,
    minorIncrement: null,
    scaledFromBaseline: 'on' as const,
    layout: { gapRatio: 1 },
  }
}

export const KroChartDefaults = {
  VERSION_1,

  /** Returns a copy of the defaults, overridden by the caller's options. */
  calcOptions(userOptions?: Partially<ChartOptions> | null): ChartOptions {
    return KroJSONUtils.merge(
      withoutMisplacedRecords(userOptions || {}, VERSION_1),
      VERSION_1,
    ) as ChartOptions
  },

  /** Returns the width of a layout gap, scaled by the gap ratio of the chart. */
  getGapSize(chart: KroChartImpl, defaultSize: number): number {
    return Math.ceil(defaultSize * chart.getGapRatio())
  },
}
KroObj.createSubclass(KroChartDefaults, KroObj, 'KroChartDefaults')

/** Drops each object that was given where the defaults have a string, a number, `true` or an array. */
function withoutMisplacedRecords<Tree extends object>(options: Tree, defaults: object): Tree {
  const kept = { ...options }
  for (const key of Object.keys(options) as (keyof Tree)[]) {
    const value = options[key]
    const standard = Object.hasOwn(defaults, key) && defaults[key as keyof object]
    if (!isRecord(value) || !standard) continue
    if (isRecord(standard)) kept[key] = withoutMisplacedRecords(value, standard)
    else delete kept[key]
  }
  return kept
}

function isRecord(value: unknown): value is object {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
