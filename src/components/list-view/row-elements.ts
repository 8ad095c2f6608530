import $ from 'jquery'
import { elementOf, forEachRow, getRowKeys, nodeOf, removeZovDomNode, type ZovNode } from '#page'
import { arrange } from './arrangement.ts'
import { addToGroup, beginGroup } from './dividers.ts'
import { ROW_KEY } from './list-item.ts'
import { createLoadMoreItem, hasMoreRows } from './load-more.ts'
import { endLostDrag } from './reordering.ts'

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
    if ((node.getAttribute('_oldValue') ?? null) === null) {
      node.setAttributeResolvedValue('_oldValue', item.getStampKey())
    }
    addToGroup(node, row)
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

/**
 * Brings the elements of a list without dividers in step with its rows, in their order. A row that is still there keeps
 * its element.
 */
export function placeRows(node: ZovNode, list: HTMLElement): void {
  const rows = new Map(getRowKeys(node).map(key => [key, findRow(node, key)]))
  const created = [...rows.keys()].filter(key => !rows.get(key))
  for (const row of renderRows(node, created)) rows.set(String(nodeOf(row)!.getStampKey()), row)

  const keys = new Map(Array.from(rows, ([key, row]) => [row, key]))
  keys.delete(null)
  for (const row of list.querySelectorAll<HTMLElement>(`:scope > [${ROW_KEY}]`)) {
    const key = keys.get(row)
    if (key === undefined) removeZovDomNode(row)
    else if (row.getAttribute(ROW_KEY) !== key) row.setAttribute(ROW_KEY, key)
  }
  endLostDrag(list)
  arrange([...keys.keys()] as HTMLElement[], list, findEndOfRows(list))
  updateLoadMoreItem(node, list)
}

function findRow(node: ZovNode, key: string): HTMLElement | null {
  const item = findItem(node, key)
  return item ? elementOf(item) : null
}

function findItem(node: ZovNode, key: string): ZovNode | undefined {
  return node.getChildren(null, key).find(child => child.getTag().getPrefixedName() === 'zov:listItem')
}

function updateLoadMoreItem(node: ZovNode, list: HTMLElement): void {
  const item = $(list).children('.zov-listItem-moreRows')
  if (!hasMoreRows(node)) item.remove()
  else if (item.length === 0) list.insertBefore(createLoadMoreItem(node), findEndOfRows(list))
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
