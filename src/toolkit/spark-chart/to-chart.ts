import type { ChartData, ChartOptions, DataItem, DataItemRecord, Partially } from '#chart'
import type { SparkChartData, SparkChartOptions, SparkItem } from './options.ts'

/** The data of the chart that draws them: one series, for floating bars on top of another that is not seen. */
export function toChartData(data: SparkChartData, options: SparkChartOptions): ChartData {
  const items = data.items ?? []
  const chartItems = items.map(item => (isRecord(item) ? toChartItem(item) : item))
  markItems(chartItems, options)
  const floor = {
    data: items.map(item => (isRecord(item) && item.floatValue) || 0),
    color: 'rgba(0, 0, 0, 0)',
  }
  const hasTimeAxis =
    data.timeAxisType === 'enabled' || items.some(item => isRecord(item) && item.date != null)
  return {
    // Nobody reads the names that the chart would give them.
    groups: items.map(() => ''),
    series: [...(options.type === 'floatingBar' ? [floor] : []), { data: chartItems, color: options.color }],
    ...(data.referenceObjects && { yAxis: { referenceObjects: data.referenceObjects } }),
    ...(hasTimeAxis && { timeAxisType: 'enabled' }),
  }
}

function isRecord<Item>(item: Item | number | null): item is Item {
  return typeof item === 'object' && item !== null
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

/** Each item keeps the first colour that it gets, and of equal values the first one counts. */
function markItems(items: DataItem[], options: SparkChartOptions): void {
  const mark = (index: number, color: string | null) => {
    const item = items[index]
    if (item === undefined || !color) return
    const record = isRecord(item) ? item : { y: item }
    items[index] = { ...record, markerDisplayed: true, color: record.color || color }
  }
  if (options.highColor || options.lowColor) {
    const values = items.map(item => Number((isRecord(item) ? item.y : item) ?? Number.NaN))
    const numbers = values.filter(value => !Number.isNaN(value))
    mark(values.indexOf(Math.max(...numbers)), options.highColor)
    mark(values.indexOf(Math.min(...numbers)), options.lowColor)
  }
  mark(0, options.firstColor)
  mark(items.length - 1, options.lastColor)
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
    data.items?.some(item => isRecord(item) && item.markerDisplayed)
  return hasMarkers ? size / 2 : 0
}

/** A chart with nothing but its data. */
export function toChartOptions(options: SparkChartOptions): Partially<ChartOptions> {
  const { type, visualEffects, animationDuration } = options
  const hidden = { rendered: false }
  // Their length says the value. A line may show the change alone.
  const isMeasuredFromZero = type === 'bar' || type === 'area'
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
    yAxis: { ...bareAxis, scaledFromBaseline: isMeasuredFromZero ? 'on' : options.axisScaledFromBaseline },
    layout: { gapRatio: 0 },
    __layout: { maxBarWidth: 1 },
    legend: { position: 'none' },
    title: { style: 'font-size: 12px; color: #404259;' },
  }
}
