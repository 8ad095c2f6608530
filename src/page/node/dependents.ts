import { isCall, type Term } from '#el'
import type { Reading } from '../document/zov-tag.ts'
import type { ZovNode } from './zov-node.ts'

/**
 * The nodes that read a term of the model, by term: a path without "#{" and "}", as the model reports its changes.
 * Nodes in a row are listed under the row's path.
 */
const dependents = new Map<string, ZovNode | Set<ZovNode>>()

/**
 * The terms that nodes read inside the value of another term. They are affected when that value changes, as it may be a
 * list or record that is cached as a whole.
 */
const inner = new Map<string, Set<string>>()

/**
 * The nodes with attributes that call methods, and the names of these attributes. The model does not report when the
 * result of a method changes, so any change may affect them.
 */
const callers = new Map<ZovNode, Set<string>>()

export function findCallers(): ReadonlyMap<ZovNode, ReadonlySet<string>> {
  return callers
}

/** Returns the nodes that read a term, each with the attributes that read it. */
export function findDependents(term: string): Map<ZovNode, string[]> {
  const found = new Map<ZovNode, string[]>()
  for (const path of [...findHolders(term), term]) {
    const nodes = dependents.get(path) ?? []
    for (const node of Symbol.iterator in nodes ? nodes : [nodes]) {
      const attributes = node.getAttributesReading(term)
      if (attributes.length > 0) found.set(node, attributes)
    }
  }
  return found
}

/** Returns the terms that nodes read within a term's value. Rows are left out: they detect their own changes. */
export function findInnerTerms(term: string): Iterable<string> {
  return inner.get(term) ?? []
}

/** Registers a node for a term. Most terms are read by one node only, so a set is created for the second one. */
export function addDependent({ row, name, attribute }: Reading, node: ZovNode): void {
  if (isCall(name)) callers.set(node, (callers.get(node) ?? new Set()).add(attribute))
  const path = row ?? name
  const nodes = dependents.get(path)
  if (!nodes) dependents.set(path, node)
  else if (nodes instanceof Set) nodes.add(node)
  else if (nodes !== node) dependents.set(path, new Set([nodes, node]))
  if (row !== undefined || isInCollection(name)) return
  for (const holder of findHolders(name)) {
    const terms = inner.get(holder)
    if (terms) terms.add(name)
    else inner.set(holder, new Set([name]))
  }
}

export function removeDependent({ row, name }: Term, node: ZovNode): void {
  if (isCall(name)) callers.delete(node)
  const path = row ?? name
  const nodes = dependents.get(path)
  if (nodes instanceof Set) nodes.delete(node)
  if (nodes !== node && !(nodes instanceof Set && nodes.size === 0)) return
  dependents.delete(path)
  if (row !== undefined) return
  for (const holder of findHolders(name)) {
    const terms = inner.get(holder)
    if (terms?.delete(name) && terms.size === 0) inner.delete(holder)
  }
}

/** Whether a term lies within a collection. A collection that only provides the key of a lookup does not count. */
function isInCollection(term: string): boolean {
  return term.split('[', 1)[0]!.includes('.collectionModel.')
}

/** Returns the paths that contain a path: "order" and "order.lines" for "order.lines[0]". */
function findHolders(term: string): string[] {
  return Array.from(term.matchAll(/[.[]/g), ({ index }) => term.slice(0, index))
}

/** Forgets all nodes. Called when the user leaves their page. */
export function clearDependents(): void {
  dependents.clear()
  callers.clear()
  inner.clear()
}
