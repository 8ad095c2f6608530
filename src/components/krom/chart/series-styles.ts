import type { ChartSeries } from '#chart'
import { isValueFalse, type ZovNode } from '#page'
import { readGiven, readNumbers, toId } from '../attributes.ts'

/** Applies the page's series styles. If several styles define the same property, the last one wins. */
export function applySeriesStyles(series: readonly ChartSeries[], styles: readonly ZovNode[]): void {
  const byId = new Map(series.map(entry => [entry.id, entry]))
  for (const style of styles) {
    if (style.getTag().getName() !== 'seriesStyle') continue
    const entry = byId.get(toId(style.getAttribute('seriesId') ?? style.getAttribute('series')))
    if (entry) Object.assign(entry, readSeriesStyle(style))
  }
}

function readSeriesStyle(node: ZovNode): ChartSeries {
  const { markerDisplayed, assignedToY2, ...looks } = readGiven(
    node,
    'type',
    'color',
    'borderColor',
    'markerShape',
    'markerColor',
    'lineStyle',
    'markerDisplayed',
    'assignedToY2',
  )
  return {
    ...looks,
    ...readNumbers(node, 'markerSize', 'lineWidth'),
    ...(markerDisplayed !== undefined && {
      markerDisplayed: ['on', 'true'].includes(String(markerDisplayed)),
    }),
    ...(assignedToY2 !== undefined && { assignedToY2: !isValueFalse(assignedToY2) }),
  }
}
