import type { ChartData, ChartOptions, DataItemRecord, Partially } from '#chart'
import type { SparkChartData, SparkChartOptions, SparkItem } from './options.ts'

/** The data of the chart that draws them: one series, for floating bars on top of another that is not seen. */
export function toChartData(data: SparkChartData, options: SparkChartOptions): ChartData {
  const items = (data.items ?? []).map(item => (typeof item === 'number' ? { value: item } : item))
  const chartItems = items.map(toChartItem)
  markItems(chartItems, options)
  const floor = { data: items.map(({ floatValue }) => floatValue || 0), color: 'rgba(0, 0, 0, 0)' }
  const hasTimeAxis = data.timeAxisType === 'enabled' || items.some(({ date }) => date != null)
  return {
    // Nobody reads the names that the chart would give them.
    groups: items.map(() => ''),
    series: [...(options.type === 'floatingBar' ? [floor] : []), { data: chartItems }],
    ...(data.referenceObjects && { yAxis: { referenceObjects: data.referenceObjects } }),
    ...(hasTimeAxis && { timeAxisType: 'enabled' }),
  }
}

function toChartItem({ value, date, color, markerDisplayed }: SparkItem): DataItemRecord {
  return {
    y: value,
    ...(date != null && { x: date }),
    ...(color && { color }),
    ...((markerDisplayed === true || markerDisplayed === 'true') && {
      markerDisplayed: true,
      markerShape: 'square',
    }),
  }
}

/** Each item keeps the first colour that it gets. */
function markItems(items: DataItemRecord[], options: SparkChartOptions): void {
  const values = items.flatMap(({ y }) => (typeof y === 'number' && !Number.isNaN(y) ? [y] : []))
  const itemOf = (value: number) => items.find(({ y }) => y === value)
  const marked = [
    [options.highColor, itemOf(Math.max(...values))],
    [options.lowColor, itemOf(Math.min(...values))],
    [options.firstColor, items[0]],
    [options.lastColor, items.at(-1)],
  ] as const
  for (const [color, item] of marked) {
    if (!color || !item) continue
    item.markerDisplayed = true
    item.color ||= color
  }
}

/** Markers on the edge stand out of the plot area by half. */
export function markerGap(data: SparkChartData, options: SparkChartOptions): number {
  const { type, firstColor, lastColor, highColor, lowColor, __defaultMarkerSize: size } = options
  if (type !== 'line' && type !== 'area') return 0
  const hasMarkers =
    firstColor ||
    lastColor ||
    highColor ||
    lowColor ||
    data.items?.some(item => typeof item === 'object' && item.markerDisplayed)
  return hasMarkers ? size / 2 : 0
}

/** A chart with nothing but its data. */
export function toChartOptions(options: SparkChartOptions): Partially<ChartOptions> {
  const { type, color, visualEffects, animationDuration } = options
  const hidden = { rendered: false }
  const bareAxis = { tickLabel: hidden, axisLine: hidden, majorTick: hidden }
  return {
    chart: {
      __spark: true,
      __sparkBarSpacing: options.barSpacing,
      type: type === 'floatingBar' ? 'bar' : type,
      ...(type === 'floatingBar' && { stack: 'on' }),
      animationOnDataChange: options.animationOnDataChange,
      animationOnDisplay: options.animationOnDisplay,
      emptyText: options.emptyText,
      dataCursor: 'off',
    },
    styleDefaults: {
      colors: [color],
      ...(animationDuration != null && { animationDuration }),
      animationIndicators: 'none',
      seriesEffect: type === 'area' && visualEffects !== 'none' ? 'gradient' : 'color',
      lineWidth: 1,
      markerSize: options.__defaultMarkerSize,
      seriesTooltipType: 'none',
      groupTooltipType: 'none',
      valueTooltipType: 'none',
    },
    xAxis: bareAxis,
    yAxis: { ...bareAxis, scaledFromBaseline: options.axisScaledFromBaseline },
    layout: { gapRatio: 0 },
    __layout: { maxBarWidth: 1 },
    legend: { position: 'none' },
    title: { style: 'font-size: 12px; color: #404259;' },
  }
}
