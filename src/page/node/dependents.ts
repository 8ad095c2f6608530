import type { ZovNode } from './zov-node.ts'

/** The nodes that read a term of the model: a path without "#{" and "}", as the model reports its changes. */
const dependents = new Map<string, ZovNode | Set<ZovNode>>()

export function findDependents(term: string): Iterable<ZovNode> {
  const nodes = dependents.get(term) ?? []
  return Symbol.iterator in nodes ? nodes : [nodes]
}

/** Mostly one node reads a term, as in a row: only where there are more do they need a set. */
export function addDependent(term: string, node: ZovNode): void {
  const nodes = dependents.get(term)
  if (!nodes) dependents.set(term, node)
  else if (nodes instanceof Set) nodes.add(node)
  else if (nodes !== node) dependents.set(term, new Set([nodes, node]))
}

export function removeDependent(term: string, node: ZovNode): void {
  const nodes = dependents.get(term)
  if (nodes instanceof Set) nodes.delete(node)
  if (nodes === node || (nodes instanceof Set && nodes.size === 0)) dependents.delete(term)
}

/** Lets go of all nodes: their page is being left. */
export function clearDependents(): void {
  dependents.clear()
}
