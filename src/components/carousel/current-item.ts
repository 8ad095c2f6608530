import { elementOf, getClientState, setClientState, type ZovNode } from '#page'

/** What a carousel saves for its next rendering, and for when the user returns to the view. */
interface Kept {
  currentItemKey: string
  /** The item that the page requested last. */
  wantedKey: string | undefined
  /** Whether that item is still awaited, as its row may arrive later than the request. */
  isAwaited: boolean
}

/** Returns the key of the user's last item. */
export function findKept(node: ZovNode): string | undefined {
  return getKept(node)?.currentItemKey
}

/** Returns the key of the item that the page requests, until it has been shown or the user has decided otherwise. */
export function findRequest(node: ZovNode): string | undefined {
  const wantedKey = findWanted(node)
  const kept = getKept(node)
  return wantedKey === kept?.wantedKey && !kept?.isAwaited ? undefined : wantedKey
}

export function keepCurrentItem(node: ZovNode, currentItemKey: string, isAwaited: boolean): void {
  const kept: Kept = { currentItemKey, wantedKey: findWanted(node), isAwaited }
  setClientState(node.getId(), kept)
}

/**
 * Makes the page's request count again when the user opens the popup or the splitter's item that a carousel lies in. They
 * may have chosen the same item as last time.
 */
export function noteShown(node: ZovNode): void {
  const kept = getKept(node)
  if (kept && !elementOf(node) && isOpening(node)) setClientState(node.getId(), { ...kept, isAwaited: true })
}

/** Whether a popup or a splitter's item around the node is about to appear, and not only a part of it or a whole page. */
function isOpening(node: ZovNode): boolean {
  let appearing = node
  let around = node.getParent()
  while (around && !elementOf(around)) {
    appearing = around
    around = around.getParent()
  }
  if (around?.getTag().getPrefixedName() === 'zov:popup') {
    return !document.getElementById(`${around.getId()}::popupElement`)
  }
  return appearing.getTag().getPrefixedName() === 'zov:panelItem'
}

function getKept(node: ZovNode): Kept | undefined {
  return getClientState(node.getId())
}

function findWanted(node: ZovNode): string | undefined {
  const key = node.getAttribute('currentItemKey') ?? undefined
  return key === undefined ? undefined : String(key)
}
