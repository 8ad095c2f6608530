import { ActionEvent } from '../event/page-events.ts'
import { processZovEvent } from '../event/process-event.ts'
import { nodeOf } from '../node/elements.ts'

/** Raises the page event of a gesture if a child tag of the element's node listens for it. Returns whether one does. */
export function raiseGestureEvent(element: HTMLElement, type: string): boolean {
  const node = nodeOf(element)
  const isHeard = node
    ?.getTag()
    .getChildren()
    .some(child => child.getAttribute('type') === type)
  if (node && isHeard) processZovEvent(node, type, null, undefined, new ActionEvent())
  return Boolean(isHeard)
}
