import { addVariable, context as expressions, level, removeVariable, type TreeNodeIterator } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import type { VisitCallback, VisitContext } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage } from '../platform/log-message.ts'
import { bulkLoadProviders, createIterator, type RowIterator } from './row-iterators.ts'

/** The rows that a node has children for, by the text of their keys. */
const stamped = new WeakMap<ZovNode, Map<string, unknown>>()

/** Makes the children of the rows that a component shows, from one position up to another, as far as they are cached. */
export function stampRows(node: ZovNode, rows: RowIterator, from = 0, to = Number.POSITIVE_INFINITY): void {
  const known = stamped.get(node) ?? new Map<string, unknown>()
  stamped.set(node, known)
  rows.setCurrentIndex(from - 1)
  for (let index = from; index < to && rows.hasNext(); index++) {
    const row = rows.next()
    const key = rows.getRowKey()
    known.set(String(key), row)
    node.createStampedChildren(key, [null])
  }
}

/** How many rows have children, counted from the first. */
export function countStampedRows(node: ZovNode): number {
  return stamped.get(node)?.size ?? 0
}

/** Visits the children of the rows that lie on the way, each with its row in place. True ends the visit. */
export function visitRows(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean {
  const known = stamped.get(node)
  if (!known) return false
  const children = context.getChildrenToWalk(node)
  const keys = children ? new Set(children.map(child => String(child.getStampKey()))) : known.keys()
  for (const key of keys) {
    const visit = () => node.visitStampedChildren(key, [null], null, context, callback)
    if (known.has(key) && withRow(node, known.get(key), visit)) return true
  }
  return false
}

/** Does something while the node's row variable is the row. An outer variable of the same name is there again after it. */
export function withRow<Result>(node: ZovNode, row: unknown, work: () => Result): Result {
  const name = node.getTag().getAttribute('var')
  if (!name) return work()
  const outer = expressions.getVariableMapper().resolveVariable(name)
  addVariable(name, row)
  try {
    return work()
  } finally {
    if (outer === undefined) removeVariable(name)
    else addVariable(name, outer)
  }
}

/**
 * Whether as many rows as wanted are cached, counted from the first, or all that there are. If not, they are fetched;
 * the work goes on when they are there, and never when they do not come.
 */
export function requireRows(
  items: readonly unknown[] | TreeNodeIterator,
  wanted: number,
  operation: string,
  goOn: () => void,
): boolean {
  const rows = createIterator(items)
  const available = rows.getAvailableCount()
  if (available >= wanted || available >= rows.getTotalCount()) return true
  showLoadingIndicator()
  bulkLoadProviders(
    items as TreeNodeIterator,
    0,
    wanted === Number.POSITIVE_INFINITY ? -1 : wanted,
    () => {
      goOn()
      hideLoadingIndicator()
    },
    // Also called when going on has failed.
    (request, response) => {
      logMessage(level.SEVERE, operation, 'MSG_ITERATOR_FIRST_NEXT_ERROR', request, response)
      hideLoadingIndicator()
    },
  )
  return false
}
