import { getClientState, setClientState, type ZovNode } from '#page'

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

function getKept(node: ZovNode): Kept | undefined {
  return getClientState(node.getId())
}

function findWanted(node: ZovNode): string | undefined {
  const key = node.getAttribute('currentItemKey') ?? undefined
  return key === undefined ? undefined : String(key)
}
