import { level } from '#el'
import { findDependents, findInnerTerms } from '../node/dependents.ts'
import { getPageRootNode } from '../node/page-root.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage, trace } from '../platform/log-message.ts'
import { runAlone } from './critical-section.ts'
import { updateNodes } from './mark-node-for-update.ts'

/** The terms of the model that have changed since the nodes were last brought in step. */
const changed = new Set<string>()

/** Hears of changed terms from the model. What comes while a page or an event is at work is applied as one change. */
export function handleBatchDataChange(terms: readonly string[] | null | undefined): void {
  // The first page reads the newest values when it is built.
  if (!terms || !getPageRootNode()) return
  const isAwaited = changed.size > 0
  for (const term of terms) changed.add(term)
  if (!isAwaited) runAlone(applyDataChanges)
}

/** Brings the nodes in step with all that has changed. */
export function applyDataChanges(): void {
  const terms = [...changed]
  changed.clear()
  try {
    const affected = findAffected(terms)
    const readers = findInnerReaders(terms, affected)
    const count = affected.size + readers.size
    trace('applyDataChanges', count, ' nodes have been affected by the data changes')
    if (count > 0) updateNodes(affected, readers)
  } catch (error) {
    logMessage(level.SEVERE, 'renderNode', 'MSG_BATCH_DATA_CHANGE_FAILED', error)
  }
}

type Affected = Map<ZovNode, Set<string>>

/** The nodes that read a changed term, with the attributes that do. */
function findAffected(terms: readonly string[]): Affected {
  const affected: Affected = new Map()
  for (const term of terms) {
    for (const [node, names] of findDependents(term)) {
      const attributes = affected.get(node) ?? new Set()
      for (const name of names) attributes.add(name)
      affected.set(node, attributes)
    }
  }
  return affected
}

/** The other nodes that read something inside a changed value, which may have stayed the same. */
function findInnerReaders(terms: readonly string[], affected: Affected): Set<ZovNode> {
  const readers = new Set<ZovNode>()
  for (const inner of new Set(terms.flatMap(term => [...findInnerTerms(term)]))) {
    for (const [node, names] of findDependents(inner)) {
      const attributes = affected.get(node)
      if (attributes) for (const name of names) attributes.add(name)
      else readers.add(node)
    }
  }
  return readers
}
