import $ from 'jquery'
import type { KroChartDataItem } from '#chart'
import { act } from '#common-tags'
import { elementOf, processZovEvent, SelectionEvent, type ZovNode } from '#page'
import { KroActionEvent, type KroBaseComponentEvent, KroSelectionEvent } from '#toolkit'
import { findAction } from '../item-action.ts'
import { readChartOptions } from './options.ts'
import { findStamped } from './rows.ts'

/** Finds the node of a data item or a slice by its id in the chart. */
export type FindItem = (id: string) => ZovNode | undefined

/** Reports selections to the page, and runs the action of the tapped data item. */
export function reactToChart(chart: ZovNode, findItem: FindItem, event: KroBaseComponentEvent): void {
  // A pie reports the ids of its slices, other charts report data items.
  const find = (id: unknown) => findItem(String((id as Partial<KroChartDataItem>).getId?.() ?? id))
  if (event instanceof KroSelectionEvent) {
    const keys = event.getSelection()!.flatMap(id => find(id)?.getStampKey() ?? [])
    processZovEvent(chart, 'selection', null, undefined, new SelectionEvent(keys, keys), 'whenLate')
  } else if (event instanceof KroActionEvent) {
    const item = find(event.getClientId())
    if (item) act(elementOf(chart)!, item)
  }
}

/** Keeps taps that the chart handles from the row around it. */
export function keepTaps(root: HTMLElement, chart: ZovNode): void {
  $(root).tap(event => {
    const { dataSelection = 'none', hideAndShowBehavior = 'none' } = readChartOptions(chart).chart!
    const reacts = dataSelection !== 'none' || hideAndShowBehavior !== 'none'
    if (reacts || findStamped(chart, 'dataStamp').some(item => findAction(item))) event.stopPropagation()
  })
}
