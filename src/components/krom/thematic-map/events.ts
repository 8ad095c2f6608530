import { act } from '#common-tags'
import { elementOf, processZovEvent, SelectionEvent, type ZovNode } from '#page'
import { type KroBaseComponentEvent, KroMapActionEvent, KroSelectionEvent } from '#toolkit'

/** Tells the page and the data layer of selections, and acts as the tapped item says. */
export function reactToMap(
  map: ZovNode,
  nodes: ReadonlyMap<string, ZovNode>,
  event: KroBaseComponentEvent,
): void {
  if (event instanceof KroSelectionEvent) {
    const layer = nodes.get(String(event.getParamValue('clientId')))
    // The map has the keys as texts. Those of data that are no tags are their own.
    const keys = event.getSelection()!.map(key => layer?.getChildren(null, key)[0]?.getStampKey() ?? key)
    const selection = new SelectionEvent(null, keys)
    processZovEvent(map, 'selection', null, undefined, selection, 'whenLate')
    if (layer) processZovEvent(layer, 'selection', null, undefined, selection, 'whenLate')
  } else if (event instanceof KroMapActionEvent) {
    const item = nodes.get(event.getClientId()!)
    if (item) act(elementOf(map)!, item)
  }
}
