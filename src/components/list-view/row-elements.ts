import $ from 'jquery'
import { arrange, elementOf, forEachRow, getRowKeys, nodeOf, removeZovDomNode, type ZovNode } from '#page'
import { addToGroup, beginGroup, isInGroup } from './dividers.ts'
import { ROW_KEY } from './list-item.ts'
import { createLoadMoreItem, hasMoreRows } from './load-more.ts'

/** Renders rows of the list's collection, with the dividers of the groups that begin with them. */
export function renderRows(node: ZovNode, keys: readonly string[]): HTMLElement[] {
  const elements: HTMLElement[] = []
  forEachRow(node, keys, key => {
    const divider = beginGroup(node)
    if (divider) elements.push(divider)
    const item = findItem(node, key)
    const row = item?.renderElements()[0]
    if (!item || !row) return
    // The first selection event tells of the first row as the one before.
    if (!node.getAttribute('_oldValue')) node.setAttributeResolvedValue('_oldValue', item)
    addToGroup(node, item, row)
    elements.push(row)
  })
  node.setAttributeResolvedValue('_shownRows', getRowKeys(node).length)
  return elements
}

/** Shows the rows that a higher limit has brought. */
export function showMoreRows(node: ZovNode, list: HTMLElement): void {
  const end = findEndOfRows(list)
  const keys = getRowKeys(node).slice(node.getAttribute('_shownRows'))
  for (const element of renderRows(node, keys)) list.insertBefore(element, end)
  updateLoadMoreItem(node, list)
}

/** The lists whose elements are not in step with their rows. */
const displaced = new WeakSet<ZovNode>()

export function noteDisplacedRows(node: ZovNode): void {
  displaced.add(node)
}

/** Whether a list with dividers still has the same rows, each in its group. */
export function areGroupsInStep(node: ZovNode): boolean {
  if (displaced.delete(node)) return false
  let areInStep = true
  forEachRow(node, getRowKeys(node), key => {
    const item = findItem(node, key)
    if (item && !isInGroup(node, item)) areInStep = false
  })
  return areInStep
}

/**
 * Brings the elements of a list without dividers in step with its rows, in their order. A row that is still there keeps
 * its element.
 */
export function placeRows(node: ZovNode, list: HTMLElement): void {
  if (displaced.delete(node)) moveRows(node, list)
  updateLoadMoreItem(node, list)
}

function moveRows(node: ZovNode, list: HTMLElement): void {
  const keys = getRowKeys(node)
  const shown = keys.map(key => findRow(node, key))
  // Rows without keys are numbered, and a new record may have got its final key.
  for (const [at, row] of shown.entries()) {
    if (row && row.getAttribute(ROW_KEY) !== keys[at]) row.setAttribute(ROW_KEY, keys[at]!)
  }
  const created = renderRows(
    node,
    keys.filter((_, at) => !shown[at]),
  )
  const createdByKey = new Map(created.map(row => [String(nodeOf(row)!.getStampKey()), row]))
  const rows = keys.flatMap((key, at) => shown[at] ?? createdByKey.get(key) ?? [])
  const header = list.querySelector(':scope > .zov-listView-header')
  arrange(rows, list, { before: header, end: findEndOfRows(list) }, row => removeZovDomNode(row))
}

function findRow(node: ZovNode, key: string): HTMLElement | null {
  const item = findItem(node, key)
  return item ? elementOf(item) : null
}

function findItem(node: ZovNode, key: string): ZovNode | undefined {
  return node.getChildren(null, key).find(child => child.getTag().getPrefixedName() === 'zov:listItem')
}

function updateLoadMoreItem(node: ZovNode, list: HTMLElement): void {
  const end = findEndOfRows(list)
  const isShown = end?.matches('.zov-listItem-moreRows') ?? false
  if (isShown === hasMoreRows(node)) return
  if (isShown) $(end!).remove()
  else list.insertBefore(createLoadMoreItem(node), end)
}

/** What stands behind the rows: the load-more item or the footer. */
function findEndOfRows(list: HTMLElement): Element | null {
  let end: Element | null = null
  let last = list.lastElementChild
  while (last?.matches('.zov-listItem-moreRows, .zov-listView-footer')) {
    end = last
    last = last.previousElementSibling
  }
  return end
}
