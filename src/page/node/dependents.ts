import type { ZovNode } from './zov-node.ts'

/** The nodes that read a term of the model, each with the names of the attributes that do. */
type Dependents = Map<ZovNode, Set<string>>

/** By term: a path without "#{" and "}", as the model reports its changes. */
const dependents = new Map<string, Dependents>()

const NOBODY: ReadonlyMap<ZovNode, ReadonlySet<string>> = new Map()

export function findDependents(term: string): ReadonlyMap<ZovNode, ReadonlySet<string>> {
  return dependents.get(term) ?? NOBODY
}

export function addDependent(term: string, node: ZovNode, attribute: string): void {
  let nodes = dependents.get(term)
  if (!nodes) dependents.set(term, (nodes = new Map()))
  const attributes = nodes.get(node)
  if (attributes) attributes.add(attribute)
  else nodes.set(node, new Set([attribute]))
}

export function removeDependent(term: string, node: ZovNode): void {
  const nodes = dependents.get(term)
  if (nodes?.delete(node) && nodes.size === 0) dependents.delete(term)
}

/** Lets go of all nodes: their page is being left. */
export function clearDependents(): void {
  dependents.clear()
}
