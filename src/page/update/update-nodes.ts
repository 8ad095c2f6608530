import { flushGetValueBatchRequest, level, startGetValueBatchRequest } from '#el'
import { ZovAttributeChange } from '../node/attribute-change.ts'
import { buildNewChildren, buildNode } from '../node/building.ts'
import { elementOf } from '../node/elements.ts'
import { ZovNodeChangeResult, ZovNodeStates } from '../node/node-states.ts'
import { getPageRootNode, page } from '../node/page-root.ts'
import { findShownNode, renderInPlace, renderTogether } from '../node/rendering.ts'
import { type VisitAnswer, VisitContext, VisitResult } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage } from '../platform/log-message.ts'
import { leaveLostField } from './field-in-use.ts'

const { INITIAL, ABLE_TO_RENDER, RENDERED, UNRENDERED } = ZovNodeStates
const { REFRESH, RERENDER, REPLACE } = ZovNodeChangeResult
const { ACCEPT, REJECT } = VisitResult

type Changed = Record<string, true>

/** Brings nodes and their elements in step with changed attributes, at once: a node, its attributes, the next node ... */
export function markNodeForUpdate(...pairs: [ZovNode, Changed, ...(ZovNode | Changed)[]]): void {
  const changed = new Map<ZovNode, Set<string>>()
  for (let index = 0; index < pairs.length; index += 2) {
    changed.set(pairs[index] as ZovNode, new Set(Object.keys(pairs[index + 1]!)))
  }
  updateNodes(changed)
}

/** The elements that are out of date: with these changes, or to be made anew. */
type Outdated = Map<ZovNode, ZovAttributeChange | 'all'>

/**
 * First brings the nodes in step and builds new ones, then the elements. Both ways go down from the root, so that a
 * node comes before those inside it, its row's variables are in place, and nodes of a page that was left are not
 * reached. What the readers read may have stayed the same.
 */
export function updateNodes(
  changed: ReadonlyMap<ZovNode, ReadonlySet<string>>,
  readers: ReadonlyMap<ZovNode, ReadonlySet<string>> = new Map(),
): void {
  const root = getPageRootNode()
  if (!root) return
  const outdated: Outdated = new Map()
  startGetValueBatchRequest()
  try {
    const stale = new Set<ZovNode>()
    root.visit(new VisitContext({ zovNodes: [...changed.keys(), ...readers.keys()] }), (context, node) => {
      const read = () =>
        stale.has(node)
          ? node.rereadAttributes()
          : node.updateAttributes(changed.get(node), readers.get(node))
      const answer = updateNode(node, read, outdated)
      const below = node.takeStaleNodes()
      for (const reader of below) stale.add(reader)
      context.add(below)
      return answer
    })
    if (page.build) return
    leaveLostField()
    root.visit(new VisitContext({ zovNodes: [...outdated.keys()] }), (_context, node) => {
      updateElement(node, outdated.get(node)!)
      return ACCEPT
    })
  } finally {
    flushGetValueBatchRequest()
  }
}

function updateNode(
  node: ZovNode,
  readAttributes: () => ZovAttributeChange,
  outdated: Outdated,
): VisitAnswer {
  const wasRendered = node.isRendered()
  const changes = readAttributes()
  if (node.getState() === UNRENDERED) {
    if (wasRendered) redrawAround(node, outdated)
    return REJECT
  }
  if (changes.getSize() === 0) return ACCEPT

  const isUnbuilt = node.getState() === INITIAL
  const result = isUnbuilt ? RERENDER : attempt(() => node.updateChildren(changes), RERENDER)
  const current = result === REPLACE ? replace(node) : node
  if (isUnbuilt || current !== node) buildNode(current)
  else buildNewChildren(current)

  // What waits for a value leaves the element on screen as it is.
  if (current.isRendered()) {
    if (result !== REFRESH || !isOnScreen(current, wasRendered)) redraw(current, outdated)
    else if (!outdated.has(current)) outdated.set(current, changes)
  }
  return current === node && node.getState() !== INITIAL ? ACCEPT : REJECT
}

/** Whether the node has an element. One whose children stand in its place is there with them. */
function isOnScreen(node: ZovNode, wasRendered = false): boolean {
  return node.isFlattenable() ? wasRendered : hasElement(node)
}

/** Drawings have thousands of parts that never have one: these are not looked for. */
function hasElement(node: ZovNode): boolean {
  return node.getTypeHandler()?.create !== undefined && elementOf(node) !== null
}

/** Has the node's element made anew. */
function redraw(node: ZovNode, outdated: Outdated): void {
  if (hasElement(node)) {
    node.setState(ABLE_TO_RENDER)
    outdated.set(node, 'all')
  } else redrawAround(node, outdated)
}

/**
 * The element around a node that has come, gone or changed without one of its own has to show it. Around a page there is
 * none: it changes places with an empty element.
 */
function redrawAround(node: ZovNode, outdated: Outdated): void {
  const parent = node.getParent()
  if (!parent) {
    outdated.set(node, 'all')
    return
  }
  const shown = findShownNode(parent)
  if (!shown) return
  shown.setState(ABLE_TO_RENDER)
  if (!shown.getTypeHandler()?.drawsChildren) outdated.set(shown, 'all')
  else if (!outdated.has(shown)) outdated.set(shown, new ZovAttributeChange())
}

/** Puts a new node of the same tag in the place of a node. The root has no place to put another one. */
function replace(node: ZovNode): ZovNode {
  const successor = node.getTag().buildZovNode(node.getParent(), node.getStampKey())
  return successor && node.getParent()?.replaceChild(node, successor) ? successor : node
}

function updateElement(node: ZovNode, changes: ZovAttributeChange | 'all'): void {
  // When something around it has been made anew, so has the node.
  if (node.getState() === RENDERED) return
  renderTogether(() => {
    if (changes !== 'all' && attempt(() => node.refresh(changes), false)) node.setState(RENDERED)
    else renderInPlace(node)
  })
}

/** Where a handler fails, the element is made anew, and the other nodes are still brought in step. */
function attempt<Answer>(work: () => Answer, otherwise: Answer): Answer {
  try {
    return work()
  } catch (error) {
    logMessage(level.SEVERE, 'markNodeForUpdate', 'MSG_BATCH_DATA_CHANGE_FAILED', error)
    return otherwise
  }
}
