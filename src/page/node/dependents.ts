import { isCall, type Term } from '#el'
import type { Reading } from '../document/zov-tag.ts'
import type { ZovNode } from './zov-node.ts'

/**
 * The nodes that read a term of the model: a path without "#{" and "}", as the model reports its changes. Those of a row
 * stand under the path of the row.
 */
const dependents = new Map<string, ZovNode | Set<ZovNode>>()

/** The terms that lie within a value: a value is also taken from a list or record that is cached as a whole. */
const inner = new Map<string, Set<string>>()

/**
 * The nodes with attributes that call methods, and the names of these. No change of the model says what methods answer
 * from then on, so that any may matter.
 */
const callers = new Map<ZovNode, Set<string>>()

export function findCallers(): ReadonlyMap<ZovNode, ReadonlySet<string>> {
  return callers
}

/** The nodes that read a term, each with the attributes that do. */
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

/** The terms that nodes read within the value of a term. Rows find by themselves what has changed in them. */
export function findInnerTerms(term: string): Iterable<string> {
  return inner.get(term) ?? []
}

/** Mostly one node reads a term: only where there are more do they need a set. */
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

/** The rows of a collection do not count, but for one by which something else is looked up. */
function isInCollection(term: string): boolean {
  return term.split('[', 1)[0]!.includes('.collectionModel.')
}

/** What a path leads through: "order" and "order.lines" for "order.lines[0]". */
function findHolders(term: string): string[] {
  return Array.from(term.matchAll(/[.[]/g), ({ index }) => term.slice(0, index))
}

/** Lets go of all nodes: their page is being left. */
export function clearDependents(): void {
  dependents.clear()
  callers.clear()
  inner.clear()
}
