import { context } from '#el'
import type { ZovNode } from './zov-node.ts'

/** The nodes that read a term of the model: a path without "#{" and "}", as the model reports its changes. */
const dependents = new Map<string, ZovNode | Set<ZovNode>>()

/** The terms that lie within a value: a value is also taken from a list or record that is cached as a whole. */
const inner = new Map<string, Set<string>>()

export function findDependents(term: string): Iterable<ZovNode> {
  const nodes = dependents.get(term) ?? []
  return Symbol.iterator in nodes ? nodes : [nodes]
}

/** The terms that nodes read within the value of a term. Rows find by themselves what has changed in them. */
export function findInnerTerms(term: string): Iterable<string> {
  return inner.get(term) ?? []
}

/** Mostly one node reads a term, as in a row: only where there are more do they need a set. */
export function addDependent(term: string, node: ZovNode): void {
  const nodes = dependents.get(term)
  if (!nodes) dependents.set(term, node)
  else if (nodes instanceof Set) nodes.add(node)
  else if (nodes !== node) dependents.set(term, new Set([nodes, node]))
  if (context.getVariableMapper().isInRow(term)) return
  for (const holder of findHolders(term)) {
    const terms = inner.get(holder)
    if (terms) terms.add(term)
    else inner.set(holder, new Set([term]))
  }
}

export function removeDependent(term: string, node: ZovNode): void {
  const nodes = dependents.get(term)
  if (nodes instanceof Set) nodes.delete(node)
  if (nodes !== node && !(nodes instanceof Set && nodes.size === 0)) return
  dependents.delete(term)
  for (const holder of findHolders(term)) {
    const terms = inner.get(holder)
    if (terms?.delete(term) && terms.size === 0) inner.delete(holder)
  }
}

/** What a path leads through: "order" and "order.lines" for "order.lines[0]". The rows of a collection do not count. */
function findHolders(term: string): string[] {
  if (term.includes('.collectionModel.')) return []
  return Array.from(term.matchAll(/[.[]/g), ({ index }) => term.slice(0, index))
}

/** Lets go of all nodes: their page is being left. */
export function clearDependents(): void {
  dependents.clear()
  inner.clear()
}
