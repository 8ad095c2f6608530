import type { ChartData, ChartType, KroChart } from '#chart'
import { modes, type TypeHandler, type ZovNode } from '#page'
import type { AttributeGroups } from '../attribute-groups.ts'
import { findParts, readDescription, readTexts } from '../attributes.ts'
import { drawnTag } from '../drawing/drawn-tag.ts'
import { readLegendData } from '../legend.ts'
import { readAxisData } from './axes.ts'
import { type FindItem, keepTaps, reactToChart } from './events.ts'
import * as examples from './example-data.ts'
import { readChartOptions } from './options.ts'
import { chartNodes, findStamped } from './rows.ts'
import { CHART_PROBES } from './style-probes.ts'
import { keepUserState } from './user-state.ts'

/** What a chart shows for the rows of its collection. */
export interface RowData extends Pick<ChartData, 'groups' | 'series'> {
  findItem: FindItem
  attributeGroups: AttributeGroups
}

/** Returns a tag that the toolkit's chart draws. The type may come from the page's own style for all charts. */
export function chartTag(
  ownType: ChartType,
  readRows: (node: ZovNode, type: ChartType) => RowData,
  needsAll: (node: ZovNode) => boolean = hasNoItems,
): TypeHandler {
  return {
    ...chartNodes,
    ...drawnTag<KroChart>({
      component: 'KroChart',
      standardSize: { width: 300, height: 200 },
      probes: CHART_PROBES,
      listen: keepTaps,
      needsAll,
      read(node, shown) {
        const options = readChartOptions(node, ownType)
        const type = options.chart!.type!
        const rows = readRows(node, type)
        const read = readData(node, modes.dtmode ? { ...rows, ...EXAMPLES[type] } : rows)
        const data = keepUserState(node, read, shown)
        const name = readDescription(node) ?? data.title
        return { options, data, name, hear: event => reactToChart(node, rows.findItem, event) }
      },
    }),
  }
}

/** A chart can be drawn with some of its data items. With none, it would say that there are no data. */
function hasNoItems(node: ZovNode): boolean {
  return findStamped(node, 'dataStamp').length === 0
}

/** Shown in previews. */
const EXAMPLES: Record<ChartType, ChartData> = {
  area: examples.DEFAULT_AREA_DATA,
  bar: examples.DEFAULT_BAR_DATA,
  bubble: examples.DEFAULT_BUBBLE_DATA,
  combo: examples.DEFAULT_COMBO_DATA,
  horizontalBar: examples.DEFAULT_BAR_DATA,
  line: examples.DEFAULT_LINE_DATA,
  pie: examples.DEFAULT_PIE_DATA,
  scatter: examples.DEFAULT_SCATTER_DATA,
}

/** Returns the record that the page provides as a whole, with the values from its tags on top. */
function readData(node: ZovNode, { groups, series, attributeGroups }: RowData): ChartData {
  const given: ChartData = node.getAttribute('data') ?? {}
  const { legend, xAxis, yAxis, y2Axis } = findParts(node, 'legend', 'xAxis', 'yAxis', 'y2Axis')
  return {
    ...given,
    ...readTexts(node, 'title', 'subtitle', 'footnote'),
    // The example data in previews have no dates.
    ...(!modes.dtmode && readTexts(node, 'timeAxisType')),
    ...((node.isAttributeDefined('value') || modes.dtmode) && { groups, series }),
    legend: { ...given.legend, ...readLegendData(legend, attributeGroups) },
    ...(xAxis && { xAxis: readAxisData(xAxis) }),
    ...(yAxis && { yAxis: readAxisData(yAxis) }),
    ...(y2Axis && { y2Axis: readAxisData(y2Axis) }),
  }
}
