import {
  elementOf,
  hasOnlyChanged,
  isValueTrue,
  type TypeHandler,
  updateRows,
  visitRows,
  ZovNodeChangeResult,
} from '#page'
import { ZovNylCarouselPeer } from './carousel-peer.ts'
import { noteShown } from './current-item.ts'
import { createElements } from './elements.ts'
import { enableInput } from './input/index.ts'
import { createItemNodes, placeItems } from './rows.ts'
import { readSettings } from './settings.ts'

/** A strip with an item for each row. It turns to bring another item to the middle. */
export const carousel: TypeHandler = {
  createChildrenNodes: createItemNodes,

  visitChildren: visitRows,

  // When an item is added or removed, the others stay as they are.
  drawsChildren: true,

  updateChildren(node, changes) {
    const result = changes.hasChanged('value') ? updateRows(node) : ZovNodeChangeResult.REFRESH
    return result === ZovNodeChangeResult.REPLACE ? result : ZovNodeChangeResult.REFRESH
  },

  create(node, id) {
    noteShown(node)
    const settings = readSettings(node)
    const elements = createElements(id, settings)
    const peer = new ZovNylCarouselPeer(node, settings, elements)
    peer.setItems(placeItems(node, settings, elements.rows))
    enableInput(peer)
    peers.set(elements.root, peer)
    return elements.root
  },

  refresh(node, changes) {
    const root = elementOf(node)!
    const peer = peers.get(root)!
    root.classList.toggle('zov-disabled', isValueTrue(node.getAttribute('disabled')))
    peer.setItems(placeItems(node, peer.settings, peer.elements.rows))
    return hasOnlyChanged(changes, 'value', 'currentItemKey', 'disabled')
  },
}

const peers = new WeakMap<HTMLElement, ZovNylCarouselPeer>()
