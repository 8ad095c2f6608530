import $ from 'jquery'
import { isValueFalse } from './value-tests.ts'
import type { ZovNode } from './zov-node.ts'

/** Returns the node that has this root element, or `undefined` for an element inside a root element. */
export function nodeOf(element: Element): ZovNode | undefined {
  return $.data(element, 'zovNode')
}

/** Returns the node that an element belongs to. */
export function nodeAround(element: Element): ZovNode | undefined {
  const root = element.closest('.zov-node')
  return root ? nodeOf(root) : undefined
}

/** Returns a node's root element, or null when it has none on the page. */
export function elementOf(node: ZovNode): HTMLElement | null {
  return document.getElementById(node.getId())
}

/** Returns the node of the field that the user is in. */
export function findNodeInUse(): ZovNode | undefined {
  const focused = document.activeElement
  const node = focused ? nodeAround(focused) : undefined
  return node?.getAttribute('__attrToValidate') ? node : undefined
}

/** Whether a node is on screen: rendered, visible and, for a popup, open. */
export function isNodeRendered(node: ZovNode): boolean {
  if (!node.isRendered()) return false
  if (node.getTag().getPrefixedName() === 'zov:popup') return node.getAttribute('_renderPopup') === true
  return !isValueFalse(node.getAttribute('visible'))
}
