import { cancelGetValueBatchRequest, flushGetValueBatchRequest, level, startGetValueBatchRequest } from '#el'
import { ZovAttributeChange } from '../node/attribute-change.ts'
import { buildNewChildren, buildNode } from '../node/building.ts'
import { elementOf, nodeOf } from '../node/elements.ts'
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

/** The page that must not request anything for now, and the names of the values that it lacks. */
export const held = { page: undefined as ZovNode | null | undefined, names: new Set<string>() }

/** Updates nodes and their elements at once. Takes pairs of a node and its changed attributes. */
export function markNodeForUpdate(...pairs: [ZovNode, Changed, ...(ZovNode | Changed)[]]): void {
  const changed = new Map<ZovNode, Set<string>>()
  for (let index = 0; index < pairs.length; index += 2) {
    changed.set(pairs[index] as ZovNode, new Set(Object.keys(pairs[index + 1]!)))
  }
  updateNodes(changed)
}

/** The elements that are out of date: because of these changes, or as a whole, so that they have to be re-rendered. */
type Outdated = Map<ZovNode, ZovAttributeChange | 'all'>

/**
 * Updates the nodes and builds new ones first, and then updates the elements. Both passes start at the root, so that
 * parents come before their descendants, row variables are defined, and nodes of a page that has been left are not
 * reached. The attributes of `readers` may be unchanged, so their values are compared. `settled` is called when the
 * Java layer has answered for the missing values.
 */
export function updateNodes(
  changed: ReadonlyMap<ZovNode, ReadonlySet<string>>,
  readers: ReadonlyMap<ZovNode, ReadonlySet<string>> = new Map(),
  settled?: () => void,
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
    if (held.page !== root) flushGetValueBatchRequest(settled)
    else {
      for (const name of cancelGetValueBatchRequest()) held.names.add(name)
      settled?.()
    }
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
    // Others show a node that has no element of its own, such as a choice in a select. Any other may have replaced one
    // that is still on screen.
    if (wasRendered || !node.getTypeHandler()?.create || hasElement(node)) redrawAround(node, outdated)
    return REJECT
  }
  // Without any change, the node may have waited for the settings of its converter.
  if (changes.getSize() === 0 && node.isRendered() === wasRendered) return ACCEPT

  const isUnbuilt = node.getState() === INITIAL
  const result = isUnbuilt ? RERENDER : attempt(() => node.updateChildren(changes), RERENDER)
  const current = result === REPLACE ? replace(node) : node
  if (isUnbuilt || current !== node) buildNode(current)
  else buildNewChildren(current)

  // While a node waits for a value, its element on screen stays as it is.
  if (current.isRendered()) {
    if (result !== REFRESH || !isOnScreen(current, wasRendered)) redraw(current, outdated)
    else if (!outdated.has(current)) outdated.set(current, changes)
  }
  return current === node && node.getState() !== INITIAL ? ACCEPT : REJECT
}

/**
 * Whether the node is on screen, and not only the one that it has replaced. A flattenable node has no element, so it
 * counts if it was rendered before.
 */
function isOnScreen(node: ZovNode, wasRendered: boolean): boolean {
  return node.isFlattenable() ? wasRendered : hasElement(node) && nodeOf(elementOf(node)!) === node
}

/** Whether the node has an element. The thousands of parts in drawings never have one, so they are not searched for. */
function hasElement(node: ZovNode): boolean {
  return node.getTypeHandler()?.create !== undefined && elementOf(node) !== null
}

/** Marks the node's element for re-rendering. */
function redraw(node: ZovNode, outdated: Outdated): void {
  if (hasElement(node)) {
    node.setState(ABLE_TO_RENDER)
    outdated.set(node, 'all')
  } else redrawAround(node, outdated)
}

/**
 * Marks the nearest ancestor that has an element, as it has to show that a node without one was added, removed or
 * changed. A page has no ancestor, so it is exchanged with a placeholder itself.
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

/** Replaces a node with a new one for the same tag. The root has no parent to replace it in, so it is kept. */
function replace(node: ZovNode): ZovNode {
  const successor = node.getTag().buildZovNode(node.getParent(), node.getStampKey())
  return successor && node.getParent()?.replaceChild(node, successor) ? successor : node
}

function updateElement(node: ZovNode, changes: ZovAttributeChange | 'all'): void {
  // An ancestor may have re-rendered the element already, or removed it.
  if (node.getState() === RENDERED || !elementOf(node)) return
  renderTogether(() => {
    if (changes !== 'all' && attempt(() => node.refresh(changes), false)) node.setState(RENDERED)
    else renderInPlace(node)
  })
}

/** Calls a handler. If it fails, its element is re-rendered, and the other nodes are still updated. */
function attempt<Answer>(work: () => Answer, otherwise: Answer): Answer {
  try {
    return work()
  } catch (error) {
    logMessage(level.SEVERE, 'markNodeForUpdate', 'MSG_BATCH_DATA_CHANGE_FAILED', error)
    return otherwise
  }
}
