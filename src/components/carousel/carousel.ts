import { hasOnlyChanged, type TypeHandler, updateRows, visitRows, ZovNodeChangeResult } from '#page'
import { ZovNylCarouselPeer } from './carousel-peer.ts'
import { createElements } from './elements.ts'
import { enableInput } from './input/index.ts'
import { createItemNodes, renderItems } from './rows.ts'
import { readSettings } from './settings.ts'

/** A strip of items, one for each row, that turns around the current one. */
export const carousel: TypeHandler = {
  createChildrenNodes: createItemNodes,

  visitChildren: visitRows,

  updateChildren(node, changes) {
    return changes.hasChanged('value') ? updateRows(node) : ZovNodeChangeResult.REFRESH
  },

  create(node, id) {
    const settings = readSettings(node)
    const items = renderItems(node, settings)
    // There is nothing to turn.
    if (items.length === 0) settings.disabled = true
    const elements = createElements(id, settings, items)
    const peer = new ZovNylCarouselPeer(id, settings, elements, items)
    enableInput(peer)
    return elements.root
  },

  /** The items that have changed are rendered by themselves. */
  refresh: (_node, changes) => hasOnlyChanged(changes, 'value'),
}
