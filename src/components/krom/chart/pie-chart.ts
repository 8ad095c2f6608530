import type { ChartSeries } from '#chart'
import type { ZovNode } from '#page'
import { readGiven, toNumber } from '../attributes.ts'
import { findAction } from '../item-action.ts'
import { chartTag } from './chart-tag.ts'
import { findStamped } from './rows.ts'

/** A pie with a slice for each data item of its rows. */
export const pieChart = chartTag('pie', node => {
  const slices = findStamped(node, 'dataStamp')
  const series = slices.map(readSlice)
  // Of two slices with one id, the first stands for both.
  const findItem = (id: string) => slices[series.findIndex(slice => String(slice.id) === id)]
  return { groups: [''], series, findItem, attributeGroups: new Map() }
})

function readSlice(node: ZovNode): ChartSeries {
  const { sliceId, label, explode, color } = readGiven(node, 'sliceId', 'label', 'explode', 'color')
  return {
    // Two rows may have the same label, and some have none.
    id: sliceId ?? node.getId(),
    name: label,
    data: [{ y: toNumber(node.getAttribute('value')), action: findAction(node) }],
    ...(explode !== undefined && { pieSliceExplode: explode }),
    ...(color !== undefined && { color }),
  }
}
