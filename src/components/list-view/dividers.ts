import $ from 'jquery'
import { getLocalValue } from '#el'
import {
  acceptEvent,
  createBlock,
  getClientState,
  getObjectValue,
  getTextValue,
  isValueTrue,
  type ZovNode,
} from '#page'
import { hideRow } from './list-item.ts'

const DISCLOSED = 'zov-listView-disclosedIcon'
const UNDISCLOSED = 'zov-listView-undisclosedIcon'

/** Rows that follow each other and have the same title. */
interface Group {
  title: unknown
  divider: HTMLElement
  counter: HTMLElement
  rowCount: number
}

/** The group that the next row of a list belongs to, unless its title is another one. */
const lastGroups = new WeakMap<ZovNode, Group>()

export function forgetGroup(list: ZovNode): void {
  lastGroups.delete(list)
}

/** The name may come from the model, which must not add to the expression. */
const PROPERTY = /^[\p{L}\p{N}_.]+$/u

/** The divider of a new group, when one begins with the row in place. */
export function beginGroup(list: ZovNode): HTMLElement | undefined {
  const attribute = list.getAttribute('dividerAttribute')
  if (!attribute || !PROPERTY.test(attribute)) return undefined
  const value = getObjectValue(getLocalValue(`#{${list.getAttribute('var')}.${attribute}}`))
  const isInitial = list.getAttribute('dividerMode') === 'firstLetter' && value !== null
  const [initial = ''] = String(value)
  const title = isInitial ? initial : value
  const last = lastGroups.get(list)
  if (last?.title === title) return undefined

  const counter = createBlock('zov-listView-dividerCounterText', '0')
  const divider = createDivider(list, title, counter)
  lastGroups.set(list, { title, divider, counter, rowCount: 0 })
  return divider
}

/** Counts a row in its group, and hides it when that is folded. Without groups, none stays folded. */
export function addToGroup(list: ZovNode, row: HTMLElement): void {
  const group = lastGroups.get(list)
  if (group) {
    group.counter.textContent = String(++group.rowCount)
    hideRow(row, isFolded(group.divider))
  } else if (getClientState(row.id)?.isHidden) hideRow(row, false)
}

function createDivider(list: ZovNode, title: unknown, counter: HTMLElement): HTMLElement {
  const text = createBlock('zov-listView-dividerText', getTextValue(title))
  text.role = 'heading'
  const divider = createBlock('zov-listView-divider', text)
  if (isValueTrue(list.getAttribute('showDividerCount'))) {
    divider.append(createBlock('zov-listView-dividerCounter', counter))
  }
  if (isValueTrue(list.getAttribute('collapsibleDividers'))) {
    divider.tabIndex = 0
    divider.prepend(createBlock(isInitiallyFolded(list, title) ? UNDISCLOSED : DISCLOSED))
  } else {
    for (const part of [divider, text]) part.classList.add('zov-listView-nonCollapsibleDivider')
  }
  return divider
}

/** The page document names the titles of folded groups in a list, or in one text. */
function isInitiallyFolded(list: ZovNode, title: unknown): boolean {
  const folded = list.getAttribute('collapsedDividers')
  if (Array.isArray(folded)) return folded.includes(title)
  const text = getTextValue(title)
  return text !== '' && getTextValue(folded).includes(text)
}

function isFolded(divider: HTMLElement): boolean {
  return divider.firstElementChild!.classList.contains(UNDISCLOSED)
}

/** Has a tap on a divider fold and unfold its group. */
export function enableFolding(list: HTMLElement): void {
  $(list).tap('.zov-listView-divider:not(.zov-listView-nonCollapsibleDivider)', function () {
    if (!acceptEvent()) return
    const isFolding = !isFolded(this)
    this.firstElementChild!.className = isFolding ? UNDISCLOSED : DISCLOSED
    let row = this.nextElementSibling
    while (row?.matches('.zov-listItem:not(.zov-listItem-moreRows)')) {
      hideRow(row as HTMLElement, isFolding)
      row = row.nextElementSibling
    }
  })
}
