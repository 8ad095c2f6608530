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
 * The elements of rows of the list's collection, with the dividers of the groups that begin with them. With the groups of
 * before, the elements that are there stay.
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
  const elements = renderRows(node, keys)
  for (const element of elements) list.insertBefore(element, end)
  const hadFocus = end === document.activeElement
  updateLoadMoreItem(node, list)
  // Whoever has asked for them by key goes on with the first one.
  if (hadFocus && !end!.isConnected) elements.find(element => element.tabIndex === 0)?.focus()
}

const ALL_MOVED: UnmovedRows = { first: 0, last: 0 }

/** The lists whose elements are not in step with their rows, but for some at the beginning and at the end. */
const displaced = new WeakMap<ZovNode, UnmovedRows>()

export function noteDisplacedRows(node: ZovNode, unmoved = ALL_MOVED): void {
  displaced.set(node, displaced.has(node) ? ALL_MOVED : unmoved)
}

/** Whether each row still belongs to the group that it stands in. */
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

/** Brings the elements of a list in step with its rows, in their order. A row that is still there keeps its element. */
export function placeRows(node: ZovNode, list: HTMLElement): void {
  const unmoved = displaced.get(node)
  displaced.delete(node)
  if (unmoved || !areGroupsInStep(node)) {
    const keys = getRowKeys(node)
    const isGrouped = hasGroups(node)
    // The others are too many to look at.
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
      // What holds the place of a row that is being moved stays.
      if (!removeZovDomNode(gone) && gone.matches('.zov-listView-divider')) gone.remove()
    })
  }
  updateLoadMoreItem(node, list)
}

/** The elements of rows of a list without groups. Only new rows have to be in place for that. */
function collectRows(node: ZovNode, keys: readonly string[]): HTMLElement[] {
  const shown = keys.map(key => findRow(node, key))
  const created = renderRows(
    node,
    keys.filter((_, at) => !shown[at]),
  )
  const createdByKey = new Map(created.map(row => [String(nodeOf(row)!.getStampKey()), row]))
  return keys.flatMap((key, at) => shown[at] ?? createdByKey.get(key) ?? [])
}

/** The first element among those of some rows: a row that is not rendered has none. */
function findFirstRow(node: ZovNode, keys: readonly string[]): HTMLElement | null {
  for (const key of keys) {
    const row = findRow(node, key)
    if (row) return row
  }
  return null
}

/** The element that a row has already, with the key that the row has now. */
function findRow(node: ZovNode, key: string): HTMLElement | null {
  const item = findItem(node, key)
  const row = item ? elementOf(item) : null
  // Rows without keys are numbered, and a new record may have got its final key.
  if (row && row.getAttribute(ROW_KEY) !== key) row.setAttribute(ROW_KEY, key)
  return row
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
