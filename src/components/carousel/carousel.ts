import {
  elementOf,
  hasOnlyChanged,
  type TypeHandler,
  updateRows,
  visitRows,
  ZovNodeChangeResult,
} from '#page'
import { ZovNylCarouselPeer } from './carousel-peer.ts'
import { createElements } from './elements.ts'
import { enableInput } from './input/index.ts'
import { createItemNodes, placeItems, renderItems } from './rows.ts'
import { readSettings } from './settings.ts'

/** A strip of items, one for each row, that turns around the current one. */
export const carousel: TypeHandler = {
  createChildrenNodes: createItemNodes,

  visitChildren: visitRows,

  updateChildren(node, changes) {
    const result = changes.hasChanged('value') ? updateRows(node) : ZovNodeChangeResult.REFRESH
    return result === ZovNodeChangeResult.REPLACE ? result : ZovNodeChangeResult.REFRESH
  },

  create(node, id) {
    const settings = readSettings(node)
    const items = renderItems(node, settings)
    // There is nothing to turn.
    if (items.length === 0) settings.disabled = true
    const elements = createElements(id, settings, items)
    const peer = new ZovNylCarouselPeer(id, settings, elements, items)
    enableInput(peer)
    peers.set(elements.root, peer)
    return elements.root
  },

  /** The carousel lets go of the items that have gone, and takes in those that have come. */
  refresh(node, changes) {
    const peer = peers.get(elementOf(node)!)!
    if (!hasOnlyChanged(changes, 'value', 'currentItemKey') || peer.count === 0) return false
    const items = placeItems(node, peer.settings, peer.elements.rows)
    if (items.length === 0) return false
    peer.setItems(
      items,
      changes.hasChanged('currentItemKey') ? String(node.getAttribute('currentItemKey')) : undefined,
    )
    return true
  },
}

const peers = new WeakMap<HTMLElement, ZovNylCarouselPeer>()
