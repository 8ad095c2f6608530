import { elementOf, getClientState, getPageRootNode, setClientState, type ZovNode } from '#page'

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

/** Carousels that were built with their page, until they are shown. A user who returns continues at their last item. */
const builtWithPage = new WeakSet<ZovNode>()

export function noteBuilt(node: ZovNode): void {
  if (!elementOf(getPageRootNode()!)) builtWithPage.add(node)
}

/**
 * Makes the page's request count again when the user opens what a carousel lies in, such as a popup. They may have chosen
 * the same item as last time.
 */
export function noteShown(node: ZovNode): void {
  const kept = getKept(node)
  if (builtWithPage.delete(node) || elementOf(node) || !kept) return
  setClientState(node.getId(), { ...kept, isAwaited: true })
}

function getKept(node: ZovNode): Kept | undefined {
  return getClientState(node.getId())
}

function findWanted(node: ZovNode): string | undefined {
  const key = node.getAttribute('currentItemKey') ?? undefined
  return key === undefined ? undefined : String(key)
}
