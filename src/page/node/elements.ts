import $ from 'jquery'
import { isValueFalse } from './value-tests.ts'
import type { ZovNode } from './zov-node.ts'

/** The node whose root element this is; absent for the elements inside. */
export function nodeOf(element: Element): ZovNode | undefined {
  return $.data(element, 'zovNode')
}

/** The node that an element is part of. */
export function nodeAround(element: Element): ZovNode | undefined {
  const root = element.closest('.zov-node')
  return root ? nodeOf(root) : undefined
}

/** The root element of a node on the page; null while it has none. */
export function elementOf(node: ZovNode): HTMLElement | null {
  return document.getElementById(node.getId())
}

/** Whether a node is on screen: rendered, visible and, for a popup, open. */
export function isNodeRendered(node: ZovNode): boolean {
  if (!node.isRendered()) return false
  if (node.getTag().getPrefixedName() === 'zov:popup') return node.getAttribute('_renderPopup') === true
  return !isValueFalse(node.getAttribute('visible'))
}
