import type { KroChartDataItem } from '#chart'
import { act } from '#common-tags'
import { elementOf, processZovEvent, SelectionEvent, type ZovNode } from '#page'
import { KroActionEvent, type KroBaseComponentEvent, KroSelectionEvent } from '#toolkit'

/** Finds the node of a data item or a slice by the id that the chart has it under. */
export type FindItem = (id: string) => ZovNode | undefined

/** Tells the page of selections, and acts as the tapped data item says. */
export function reactToChart(chart: ZovNode, findItem: FindItem, event: KroBaseComponentEvent): void {
  // In a pie an id is that of a slice.
  const find = (id: unknown) => findItem(String((id as Partial<KroChartDataItem>).getId?.() ?? id))
  if (event instanceof KroSelectionEvent) {
    const keys = event.getSelection()!.flatMap(id => find(id)?.getStampKey() ?? [])
    processZovEvent(chart, 'selection', null, undefined, new SelectionEvent(keys, keys))
  } else if (event instanceof KroActionEvent) {
    const item = find(event.getClientId())
    if (item) act(elementOf(chart)!, item)
  }
}
