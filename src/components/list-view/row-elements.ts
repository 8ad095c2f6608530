import $ from 'jquery'
import {
  arrange,
  elementOf,
  forEachRow,
  getRowKeys,
  nodeOf,
  removeZovDomNode,
  type UnmovedRows,
  type ZovNode,
} from '#page'
import { addToGroup, beginGroup, type Group, isInGroup, takeGroups } from './dividers.ts'
import { ROW_KEY } from './list-item.ts'
import { createLoadMoreItem, hasMoreRows } from './load-more.ts'

/**
 * Returns the elements of some rows, with the dividers of the groups that start among them. If the former groups are
 * passed, existing elements are reused.
 */
export function renderRows(
  node: ZovNode,
  keys: readonly string[],
  former?: ReadonlyMap<string, Group>,
): HTMLElement[] {
  const elements: HTMLElement[] = []
  forEachRow(node, keys, key => {
    const divider = beginGroup(node, former)
    if (divider) elements.push(divider)
    const item = findItem(node, key)
    const row = (former && findRow(node, key)) ?? item?.renderElements()[0]
    if (!item || !row) return
    setKey(row, key)
    // The first selection event names the first row as the one that was selected before.
    if (!node.getAttribute('_oldValue')) node.setAttributeResolvedValue('_oldValue', item)
    addToGroup(node, item, row)
    elements.push(row)
  })
  node.setAttributeResolvedValue('_shownRows', getRowKeys(node).length)
  return elements
}

/** Adds the rows that a higher limit allows. */
export function showMoreRows(node: ZovNode, list: HTMLElement): void {
  if (displaced.has(node)) {
    placeRows(node, list)
    return
  }
  const end = findEndOfRows(list)
  const keys = getRowKeys(node).slice(node.getAttribute('_shownRows'))
  const elements = renderRows(node, keys)
  for (const element of elements) list.insertBefore(element, end)
  const hadFocus = end === document.activeElement
  updateLoadMoreItem(node, list)
  // If the user has loaded them with the keyboard, the first new row gets the focus.
  if (hadFocus && !end!.isConnected) elements.find(element => element.tabIndex === 0)?.focus()
}

const ALL_MOVED: UnmovedRows = { first: 0, last: 0 }

/** The lists whose elements do not match their rows, with the number of rows at both ends that have not moved. */
const displaced = new WeakMap<ZovNode, UnmovedRows>()

export function noteDisplacedRows(node: ZovNode, unmoved = ALL_MOVED): void {
  displaced.set(node, displaced.has(node) ? ALL_MOVED : unmoved)
}

/** Whether each row still belongs to the group in which it is shown. */
function areGroupsInStep(node: ZovNode): boolean {
  if (!hasGroups(node)) return true
  let areInStep = true
  forEachRow(node, getRowKeys(node), key => {
    const item = findItem(node, key)
    if (item && !isInGroup(node, item)) areInStep = false
  })
  return areInStep
}

function hasGroups(node: ZovNode): boolean {
  return Boolean(node.getAttribute('dividerAttribute'))
}

/** Makes the elements of a list match its rows and their order. Existing rows keep their elements. */
export function placeRows(node: ZovNode, list: HTMLElement): void {
  const unmoved = displaced.get(node)
  displaced.delete(node)
  if (unmoved || !areGroupsInStep(node)) {
    const keys = getRowKeys(node)
    const isGrouped = hasGroups(node)
    // Rows that have not moved are skipped, since there may be many.
    const { first, last } = isGrouped || !unmoved ? ALL_MOVED : unmoved
    const end = keys.length - last
    const rows = isGrouped
      ? renderRows(node, keys, takeGroups(node))
      : collectRows(node, keys.slice(first, end))
    const place = {
      before: findFirstRow(node, keys.slice(0, first).reverse()) ?? findHeader(list),
      end: findFirstRow(node, keys.slice(end)) ?? findEndOfRows(list),
    }
    arrange(rows, list, place, gone => {
      // The spacer of a row that is being dragged has to stay.
      if (!removeZovDomNode(gone) && gone.matches('.zov-listView-divider')) gone.remove()
    })
  }
  updateLoadMoreItem(node, list)
}

/** Returns the elements of some rows in a list without groups. Only new rows are rendered. */
function collectRows(node: ZovNode, keys: readonly string[]): HTMLElement[] {
  const shown = keys.map(key => findRow(node, key))
  const created = renderRows(
    node,
    keys.filter((_, at) => !shown[at]),
  )
  const createdByKey = new Map(created.map(row => [String(nodeOf(row)!.getStampKey()), row]))
  return keys.flatMap((key, at) => shown[at] ?? createdByKey.get(key) ?? [])
}

/** Returns the first element that any of these rows has. A row that is not rendered has none. */
function findFirstRow(node: ZovNode, keys: readonly string[]): HTMLElement | null {
  for (const key of keys) {
    const row = findRow(node, key)
    if (row) return row
  }
  return null
}

/** Returns the existing element of a row, with its current key. */
function findRow(node: ZovNode, key: string): HTMLElement | null {
  const item = findItem(node, key)
  const row = item ? elementOf(item) : null
  if (row) setKey(row, key)
  return row
}

/** Updates the key of an existing row. Rows without keys are numbered, and a new record may have got its final key. */
function setKey(row: HTMLElement, key: string): void {
  if (row.getAttribute(ROW_KEY) !== key) row.setAttribute(ROW_KEY, key)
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

function findHeader(list: HTMLElement): Element | null {
  const first = list.firstElementChild
  return first?.matches('.zov-listView-header') ? first : null
}

/** Returns the element after the last row: the load-more item or the footer. */
function findEndOfRows(list: HTMLElement): Element | null {
  let end: Element | null = null
  let last = list.lastElementChild
  while (last?.matches('.zov-listItem-moreRows, .zov-listView-footer')) {
    end = last
    last = last.previousElementSibling
  }
  return end
}
