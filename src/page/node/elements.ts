import $ from 'jquery'
import type { ZovNode } from './zov-node.ts'

/** The node whose root element this is; absent for the elements inside. */
export function nodeOf(element: Element): ZovNode | undefined {
  return $.data(element, 'zovNode')
}

/** The root element of a node on the page; null while it has none. */
export function elementOf(node: ZovNode): HTMLElement | null {
  return document.getElementById(node.getId())
}
