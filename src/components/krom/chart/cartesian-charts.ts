import type { ChartType } from '#chart'
import type { TypeHandler } from '#page'
import type { AttributeGroups } from '../attribute-groups.ts'
import { getItemId } from '../item-id.ts'
import { chartTag } from './chart-tag.ts'
import { readSeries } from './data-items.ts'
import { findStamped } from './rows.ts'
import { applySeriesStyles } from './series-styles.ts'

/** The charts with axes. */
export const areaChart = cartesianChart('area')
export const barChart = cartesianChart('bar')
export const bubbleChart = cartesianChart('bubble')
export const comboChart = cartesianChart('combo')
export const horizontalBarChart = cartesianChart('horizontalBar')
export const lineChart = cartesianChart('line')
export const scatterChart = cartesianChart('scatter')

function cartesianChart(ownType: ChartType): TypeHandler {
  return chartTag(ownType, (node, type) => {
    const attributeGroups: AttributeGroups = new Map()
    const dataItems = findStamped(node, 'dataStamp')
    const { groups, series } = readSeries(node, type, dataItems, attributeGroups)
    // Points and bubbles are styled individually.
    if (type !== 'scatter' && type !== 'bubble') applySeriesStyles(series, findStamped(node, 'seriesStamp'))
    return { groups, series, attributeGroups, findItem: id => dataItems.find(item => getItemId(item) === id) }
  })
}
