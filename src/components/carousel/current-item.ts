import { getClientState, setClientState, type ZovNode } from '#page'

/** What a carousel saves for its next rendering, and for when the user returns to the view. */
interface Kept {
  currentItemKey: string
  /** The item that the page requested at that time. */
  wantedKey: string | undefined
}

/** Returns the key of the first item to show: the user's last one, unless the page has requested another since. */
export function findStart(node: ZovNode): string | undefined {
  const kept: Kept | undefined = getClientState(node.getId())
  const wantedKey = findWanted(node)
  return kept && (wantedKey === undefined || wantedKey === kept.wantedKey) ? kept.currentItemKey : wantedKey
}

export function keepCurrentItem(node: ZovNode, currentItemKey: string): void {
  const kept: Kept = { currentItemKey, wantedKey: findWanted(node) }
  setClientState(node.getId(), kept)
}

function findWanted(node: ZovNode): string | undefined {
  const key = node.getAttribute('currentItemKey') ?? undefined
  return key === undefined ? undefined : String(key)
}
