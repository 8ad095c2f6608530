import { ActionEvent } from '../event/page-events.ts'
import { processZovEvent } from '../event/process-event.ts'
import { nodeOf } from '../node/elements.ts'
import type { ZovNode } from '../node/zov-node.ts'

/** Raises the page event of a gesture if a child tag of the element's node listens for it. Returns whether one does. */
export function raiseGestureEvent(element: HTMLElement, type: string): boolean {
  const node = nodeOf(element)
  if (!node || !isHeard(node, type)) return false
  processZovEvent(node, type, null, undefined, new ActionEvent())
  return true
}

/** Whether a child tag of the node listens for this page event. */
export function isHeard(node: ZovNode, type: string): boolean {
  return node
    .getTag()
    .getChildren()
    .some(child => child.getAttribute('type') === type)
}
