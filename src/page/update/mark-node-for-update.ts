import type { ZovNode } from '../node/zov-node.ts'

type Changed = Record<string, true>

/** Brings nodes and their elements in step with changed attributes, at once. */
export function markNodeForUpdate(
  _node: ZovNode,
  _attributes: Changed,
  ..._more: (ZovNode | Changed)[]
): void {
  throw new Error('not built yet')
}
