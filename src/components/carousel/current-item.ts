import { getClientState, setClientState, type ZovNode } from '#page'

/** What a carousel keeps for the user's return to the view, and for a new rendering. */
interface Kept {
  currentItemKey: string
  /** What the page wanted then. */
  wantedKey: string | undefined
}

/** The key of the item to begin with: where the user was, unless the page wants another one since. */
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
