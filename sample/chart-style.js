/**
 * The look of all charts in the application. It overrides the built-in style. Fonts and text colours come from the
 * style sheet. Users who cannot tell red from green can still tell these colours apart.
 */
const line = { lineColor: 'rgb(120 135 155 / 24%)' }
const axis = { majorTick: line, axisLine: { lineColor: 'rgb(120 135 155 / 60%)' } }

globalThis.CustomChartStyle = {
  visualEffects: 'none', // of spark charts
  xAxis: axis,
  yAxis: { ...axis, axisLine: { rendered: false } },
  y2Axis: { ...axis, axisLine: { rendered: false } },
  legend: { layout: { markerSize: 12, markerGap: 6, rowGap: 6, columnGap: 16 } },
  layout: {
    titlePlotAreaGap: 16,
    outerGapWidth: 16,
    outerGapHeight: 16,
    legendGap: 14,
    legendMaxSize: 0.4,
    axisMaxSize: 0.4,
  },
  styleDefaults: {
    seriesEffect: 'color',
    lineWidth: 2.5,
    colors: [
      '#2477d4',
      '#e8710a',
      '#12a08c',
      '#8a5fd0',
      '#d9457e',
      '#6a9a1f',
      '#b58400',
      '#5b7a99',
      '#0f9bc4',
      '#b5532a',
      '#4f63c9',
      '#8f8f3a',
    ],
  },
}

/** Gauges are as flat as charts. */
globalThis.CustomGaugeStyle = { visualEffects: 'none' }
