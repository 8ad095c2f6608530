import { level } from '#el'
import { findCallers, findDependents, findInnerTerms } from '../node/dependents.ts'
import { getPageRootNode } from '../node/page-root.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage, trace } from '../platform/log-message.ts'
import { runAlone } from './critical-section.ts'
import { handOverEndangered } from './field-in-use.ts'
import { updateNodes } from './update-nodes.ts'

/** The terms of the model that have changed since the nodes were last brought in step. */
const changed = new Set<string>()
/** Those that have only been read. */
const answered = new Set<string>()
/** Whether anything of the model has changed, so that methods may answer something else. */
let isModelChanged = false

/** Hears of terms from the model. What comes while a page or an event is at work is applied as one change. */
export function handleBatchDataChange(terms: readonly string[] | null | undefined, areAnswers = false): void {
  // The first page reads the newest values when it is built.
  if (!terms || !getPageRootNode()) return
  const isAwaited = isModelChanged || answered.size > 0
  for (const term of terms) (areAnswers ? answered : changed).add(term)
  if (!areAnswers) isModelChanged = true
  if (!isAwaited) runAlone(followModel)
}

/** What the user has entered goes to the model first, where the page would lose it. */
function followModel(): void {
  if (handOverEndangered()) runAlone(followModel)
  else applyDataChanges()
}

/** Brings the nodes in step with all that has changed. */
export function applyDataChanges(): void {
  const affected = findAffected(changed)
  const readers = findReaders()
  for (const terms of [changed, answered]) terms.clear()
  isModelChanged = false
  try {
    const count = affected.size + readers.size
    trace('applyDataChanges', count, ' nodes have been affected by the data changes')
    if (count > 0) updateNodes(affected, readers)
  } catch (error) {
    logMessage(level.SEVERE, 'renderNode', 'MSG_BATCH_DATA_CHANGE_FAILED', error)
  }
}

/** Nodes with the names of attributes. */
type Affected = Map<ZovNode, Set<string>>

/** The nodes that read one of the terms, with the attributes that do. */
function findAffected(terms: Iterable<string>): Affected {
  const affected: Affected = new Map()
  for (const term of terms) {
    for (const [node, names] of findDependents(term)) addNames(affected, node, names)
  }
  return affected
}

/**
 * The nodes with attributes that may have changed: they read something that has been answered or lies inside a changed
 * value, or they call methods.
 */
function findReaders(): Affected {
  const inner = [...changed, ...answered].flatMap(term => [...findInnerTerms(term)])
  const readers = findAffected(new Set([...answered, ...inner]))
  if (isModelChanged) for (const [node, names] of findCallers()) addNames(readers, node, names)
  return readers
}

function addNames(nodes: Affected, node: ZovNode, names: Iterable<string>): void {
  const known = nodes.get(node) ?? new Set()
  for (const name of names) known.add(name)
  nodes.set(node, known)
}
