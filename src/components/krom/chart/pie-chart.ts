import type { ChartSeries } from '#chart'
import type { ZovNode } from '#page'
import { readGiven, toName, toNumber } from '../attributes.ts'
import { findAction } from '../item-action.ts'
import { getItemId } from '../item-id.ts'
import { chartTag } from './chart-tag.ts'
import { findStamped } from './rows.ts'

/** A pie with a slice for each data item of its rows. */
export const pieChart = chartTag(
  'pie',
  node => {
    const slices = findStamped(node, 'dataStamp')
    return {
      groups: [''],
      series: slices.map(readSlice),
      findItem: id => slices.find(slice => getItemId(slice) === id),
      attributeGroups: new Map(),
    }
  },
  // If one value is missing, all shares are wrong.
  () => true,
)

/** Slices are identified by their nodes, because several may have the same label or none. */
function readSlice(node: ZovNode): ChartSeries {
  const { label, explode, color } = readGiven(node, 'label', 'explode', 'color')
  return {
    id: getItemId(node),
    name: toName(label),
    data: [{ y: toNumber(node.getAttribute('value')), action: findAction(node) }],
    ...(explode !== undefined && { pieSliceExplode: explode }),
    ...(color !== undefined && { color }),
  }
}
