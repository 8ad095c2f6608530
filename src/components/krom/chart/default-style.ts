import type { ChartOptions, Partially } from '#chart'
import { defaultColors, defaultShapes } from '../attribute-groups.ts'

/** How charts on pages look, unless these or their style sheets say otherwise. Precedes the defaults of the toolkit. */
export const DefaultChartStyle: Partially<ChartOptions> = {
  chart: {
    emptyText: null,
    animationOnDataChange: 'none',
    animationOnDisplay: 'none',
    timeAxisType: 'disabled',
  },
  titleSeparator: { upperColor: '#74779A', lowerColor: '#FFFFFF', rendered: false },
  legend: { position: 'auto' },
  styleDefaults: {
    colors: defaultColors,
    shapes: defaultShapes,
    seriesEffect: 'gradient',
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
    sliceLabel: { position: 'outside', textType: 'percent' },
  },
}
