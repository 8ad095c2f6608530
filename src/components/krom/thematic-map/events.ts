import { act } from '#common-tags'
import { elementOf, processZovEvent, SelectionEvent, type ZovNode } from '#page'
import { type KroBaseComponentEvent, KroMapActionEvent, KroSelectionEvent } from '#toolkit'

/** Reports selections to the page and the data layer, and runs the action of the tapped item. */
export function reactToMap(
  map: ZovNode,
  nodes: ReadonlyMap<string, ZovNode>,
  event: KroBaseComponentEvent,
): void {
  if (event instanceof KroSelectionEvent) {
    const layer = nodes.get(String(event.getParamValue('clientId')))
    // The map returns the keys as texts. Keys of data that did not come from tags are used as they are.
    const keys = event.getSelection()!.map(key => layer?.getChildren(null, key)[0]?.getStampKey() ?? key)
    const selection = new SelectionEvent(null, keys)
    processZovEvent(map, 'selection', null, undefined, selection, 'whenLate')
    if (layer) processZovEvent(layer, 'selection', null, undefined, selection, 'whenLate')
  } else if (event instanceof KroMapActionEvent) {
    const item = nodes.get(event.getClientId()!)
    if (item) act(elementOf(map)!, item)
  }
}
