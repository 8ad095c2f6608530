import { ActionEvent, processZovEvent } from '../event/index.ts'
import type { ZovNode } from '../node/index.ts'
import { _getNonPrimitiveElementData } from '../utilities/index.ts'

/** Raises the page event of a gesture when a child tag of the element's node listens to it; true when one does. */
export function raiseGestureEvent(element: HTMLElement, type: string): boolean {
  const node: ZovNode | undefined = _getNonPrimitiveElementData(element, 'zovNode')
  const isHeard = node
    ?.getTag()
    .getChildren()
    .some(child => child.getAttribute('type') === type)
  if (node && isHeard) processZovEvent(node, type, null, undefined, new ActionEvent())
  return Boolean(isHeard)
}
