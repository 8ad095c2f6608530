import type { ChartData, ChartOptions, DataItem, DataItemRecord, Partially } from '#chart'
import type { SparkChartData, SparkChartOptions, SparkItem } from './options.ts'

/** Returns the data for the inner chart: one series, which for floating bars is stacked on an invisible one. */
export function toChartData(data: SparkChartData, options: SparkChartOptions): ChartData {
  const items = data.items ?? []
  const chartItems = items.map(item => (isRecord(item) ? toChartItem(item) : item))
  markItems(chartItems, options)
  const floor = {
    data: items.map(item => (isRecord(item) ? toFloor(item) : 0)),
    color: 'rgba(0, 0, 0, 0)',
  }
  const hasTimeAxis =
    data.timeAxisType === 'enabled' || items.some(item => isRecord(item) && item.date != null)
  return {
    // Empty names keep the chart from generating some that nobody sees.
    groups: items.map(() => ''),
    series: [...(options.type === 'floatingBar' ? [floor] : []), { data: chartItems, color: options.color }],
    ...(data.referenceObjects && { yAxis: { referenceObjects: data.referenceObjects } }),
    ...(hasTimeAxis && { timeAxisType: 'enabled' }),
  }
}

function isRecord<Item>(item: Item | number | null): item is Item {
  return typeof item === 'object' && item !== null
}

/** On a time axis, a floor needs the time of its item, too. */
function toFloor({ floatValue, date }: SparkItem): DataItem {
  const y = floatValue || 0
  return date == null ? y : { x: date, y }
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

/**
 * Adds the special markers. Items keep the first colour that they get, and the first of several equal values is marked.
 */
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

/** Returns the room that markers at the edge need: half of each is outside the plot area. */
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

/** Returns the options of the inner chart, which shows nothing but the data. */
export function toChartOptions(options: SparkChartOptions): Partially<ChartOptions> {
  const { type, visualEffects, animationDuration } = options
  const hidden = { rendered: false }
  // The length of bars and the height of areas show the value itself. A line may show only how it changes.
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
