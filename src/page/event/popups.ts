import type { ZovTag } from '../document/zov-tag.ts'
import type { ZovNode } from '../node/zov-node.ts'

/** What the popups' script provides for events. */
export interface Popups {
  /** Run a behaviour tag of the node that the event is for. */
  processShowPopupBehavior(node: ZovNode, tag: ZovTag): unknown
  processClosePopupBehavior(node: ZovNode, tag: ZovTag): unknown
}

/** Undefined until a page with a popup has loaded the script. */
export let popups: Popups | undefined

export function registerPopups(registered: Popups): void {
  popups = registered
}
