import { holdKeptCollections, isCall, level } from '#el'
import { findCallers, findDependents, findInnerTerms } from '../node/dependents.ts'
import { getPageRootNode } from '../node/page-root.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage, trace } from '../platform/log-message.ts'
import { runAlone } from './critical-section.ts'
import { handOverEndangered } from './field-in-use.ts'
import { held, updateNodes } from './update-nodes.ts'

/** The terms of the model that have changed since the nodes were last updated. */
const changed = new Set<string>()
/** The terms whose values have only been loaded since then. */
const answered = new Set<string>()
/** Whether the model has changed at all, so that methods may return something else. */
let isModelChanged = false

/**
 * Receives terms from the model. Those that arrive while a page or an event is being processed are applied together.
 */
export function handleBatchDataChange(terms: readonly string[] | null | undefined, areAnswers = false): void {
  // The first page reads the latest values when it is built.
  if (!terms || !getPageRootNode()) return
  const isAwaited = isModelChanged || answered.size > 0
  for (const term of terms) (areAnswers ? answered : changed).add(term)
  if (!areAnswers) isModelChanged = true
  if (!isAwaited) runAlone(followModel)
}

/**
 * Lets the page on screen request nothing until the returned function is called. It then requests what it lacks, unless
 * another page has replaced it. The promise resolves once the user can continue: if methods have to be called again, they
 * may disable the command that the user has just pressed.
 */
export function holdRequests(): () => Promise<void> {
  const root = getPageRootNode()
  const release = holdKeptCollections()
  held.page = root
  return async () => {
    const names = [...held.names]
    held.page = undefined
    held.names.clear()
    release()
    if (getPageRootNode() !== root) return
    for (const name of names) answered.add(name)
    const answers = new Promise<void>(resolve => runAlone(() => followModel(resolve)))
    if (names.some(isCall)) await answers
  }
}

/** Applies the changes. If the user's input would be lost by that, it is written to the model first. */
function followModel(settled?: () => void): void {
  if (handOverEndangered()) runAlone(() => followModel(settled))
  else applyDataChanges(settled)
}

/** Updates the nodes that are affected by pending changes. `settled` is called when the missing values are there. */
export function applyDataChanges(settled?: () => void): void {
  const affected = findAffected(changed)
  const readers = findReaders()
  for (const terms of [changed, answered]) terms.clear()
  isModelChanged = false
  try {
    const count = affected.size + readers.size
    trace('applyDataChanges', count, ' nodes have been affected by the data changes')
    if (count > 0) updateNodes(affected, readers, settled)
    else settled?.()
  } catch (error) {
    logMessage(level.SEVERE, 'renderNode', 'MSG_BATCH_DATA_CHANGE_FAILED', error)
    settled?.()
  }
}

/** How long a command waits for further values, in milliseconds. */
const LONGEST_WAIT = 3000

/**
 * Applies all pending changes, for work that runs alone and depends on what the page shows. If that needs further values,
 * such as those of fields that appear, waits for them, but only once and not for long: the model may keep changing, and
 * the values may be those of a text that has nothing to do with the work.
 */
export async function catchUp(): Promise<void> {
  if (!isModelChanged && answered.size === 0) return
  // The user may be typing in another field by now. Its event comes later.
  handOverEndangered()
  const settled = new Promise<void>(resolve => applyDataChanges(resolve))
  await Promise.race([settled, new Promise(resolve => setTimeout(resolve, LONGEST_WAIT))])
  applyDataChanges()
}

/** Names of attributes by node. */
type Affected = Map<ZovNode, Set<string>>

/** Returns the nodes that read one of the terms, with the attributes that read it. */
function findAffected(terms: Iterable<string>): Affected {
  const affected: Affected = new Map()
  for (const term of terms) {
    for (const [node, names] of findDependents(term)) addNames(affected, node, names)
  }
  return affected
}

/**
 * Returns the nodes with attributes that may have changed: they read a term that has been loaded or that lies within a
 * changed value, or they call methods.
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
