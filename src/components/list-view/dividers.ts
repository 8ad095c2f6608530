import $ from 'jquery'
import { getLocalValue } from '#el'
import {
  acceptEvent,
  createBlock,
  createElement,
  getClientState,
  getTextValue,
  isValueTrue,
  setClientState,
  type ZovNode,
} from '#page'
import { hideRow } from './list-item.ts'

const DISCLOSED = 'zov-listView-disclosedIcon'
const UNDISCLOSED = 'zov-listView-undisclosedIcon'

/** Consecutive rows with the same title. */
export interface Group {
  title: string
  /** The title with a number, because several groups may have the same title. */
  key: string
  divider: HTMLElement
  counter: HTMLElement
  rowCount: number
}

/** Whether the user has folded a group, by its key. */
type Folds = Map<string, boolean>

/** The groups of each list. The next row is added to the last one, unless it has another title. */
const groups = new WeakMap<ZovNode, Group[]>()

/** The title of the group that each item was added to. */
const titles = new WeakMap<ZovNode, string | undefined>()

/** Resets the groups of a list. Returns the former ones, by their keys. */
export function takeGroups(list: ZovNode): ReadonlyMap<string, Group> {
  const taken = new Map((groups.get(list) ?? []).map(group => [group.key, group]))
  groups.delete(list)
  return taken
}

/** The property names that are accepted. They may come from the model, which must not inject expressions. */
const PROPERTY = /^[\p{L}\p{N}_.]+$/u

/** Returns the title of the group that the current row belongs to, or undefined if the list has no groups. */
function findTitle(list: ZovNode): string | undefined {
  const attribute = list.getAttribute('dividerAttribute')
  if (!attribute || !PROPERTY.test(attribute)) return undefined
  const title = getTextValue(getLocalValue(`#{${list.getAttribute('var')}.${attribute}}`))
  const [initial = ''] = title
  return list.getAttribute('dividerMode') === 'firstLetter' ? initial : title
}

/**
 * Starts a new group if the current row has another title than the last one. Returns the divider of the new group,
 * which is reused if the group existed before.
 */
export function beginGroup(list: ZovNode, former?: ReadonlyMap<string, Group>): HTMLElement | undefined {
  const title = findTitle(list)
  const before: Group[] = groups.get(list) ?? []
  if (title === undefined || before.at(-1)?.title === title) return undefined

  const number = before.filter(group => group.title === title).length
  const key = `${number} ${title}`
  const kept = former?.get(key)
  const counter = kept?.counter ?? createBlock('zov-listView-dividerCounterText')
  const divider = kept?.divider ?? createDivider(list, title, key, counter)
  // The count of a group whose rows are all hidden, since only visible ones are added.
  counter.textContent = '0'
  before.push({ title, key, divider, counter, rowCount: 0 })
  groups.set(list, before)
  return divider
}

/** Adds a row to its group, and hides it if the group is folded. Without groups, hidden rows are shown again. */
export function addToGroup(list: ZovNode, item: ZovNode, row: HTMLElement): void {
  const group = groups.get(list)?.at(-1)
  titles.set(item, group?.title)
  if (group) {
    group.counter.textContent = String(++group.rowCount)
    hideRow(row, isFolded(group.divider))
  } else if (getClientState(row.id)?.isHidden) hideRow(row, false)
}

/** Whether the current row still belongs to the group that its item was added to. */
export function isInGroup(list: ZovNode, item: ZovNode): boolean {
  return titles.get(item) === findTitle(list)
}

function createDivider(list: ZovNode, title: string, key: string, counter: HTMLElement): HTMLElement {
  const text = createBlock('zov-listView-dividerText')
  text.role = 'heading'
  text.ariaLevel = '2'
  const divider = createBlock('zov-listView-divider', text)
  divider.role = 'listitem'
  if (isValueTrue(list.getAttribute('showDividerCount'))) {
    divider.append(createBlock('zov-listView-dividerCounter', counter))
  }
  if (isValueTrue(list.getAttribute('collapsibleDividers'))) {
    text.append(createElement('button', 'zov-listView-dividerButton', title))
    divider.prepend(createBlock(''))
    showFolded(divider, isInitiallyFolded(list, title, key))
  } else {
    text.textContent = title
    for (const part of [divider, text]) part.classList.add('zov-listView-nonCollapsibleDivider')
  }
  return divider
}

/**
 * Whether a group is folded at first. What the user last did takes precedence over `collapsedDividers`, which is a list
 * of titles or a single text.
 */
function isInitiallyFolded(list: ZovNode, title: string, key: string): boolean {
  const folds: Folds | undefined = getClientState(list.getId())?.folds
  if (folds?.has(key)) return folds.get(key)!
  const folded = list.getAttribute('collapsedDividers')
  if (Array.isArray(folded)) return folded.map(getTextValue).includes(title)
  return title !== '' && getTextValue(folded).includes(title)
}

/** Discards what the user has folded, so that `collapsedDividers` applies again. */
export function forgetFolds(list: ZovNode): void {
  setClientState(list.getId(), { ...getClientState(list.getId()), folds: undefined })
}

function isFolded(divider: HTMLElement): boolean {
  return divider.firstElementChild!.classList.contains(UNDISCLOSED)
}

function showFolded(divider: HTMLElement, isFolded: boolean): void {
  divider.firstElementChild!.className = isFolded ? UNDISCLOSED : DISCLOSED
  divider.querySelector('button')!.ariaExpanded = String(!isFolded)
}

/** Makes a tap on a divider fold or unfold its group. */
export function enableFolding(list: HTMLElement, node: ZovNode): void {
  $(list).tap('> .zov-listView-divider:not(.zov-listView-nonCollapsibleDivider)', function () {
    if (!acceptEvent()) return
    const isFolding = !isFolded(this)
    showFolded(this, isFolding)
    const { key } = groups.get(node)!.find(({ divider }) => divider === this)!
    const state = getClientState(node.getId())
    const folds: Folds = new Map<string, boolean>(state?.folds).set(key, isFolding)
    setClientState(node.getId(), { ...state, folds })
    let row = this.nextElementSibling
    while (row?.matches('.zov-listItem:not(.zov-listItem-moreRows)')) {
      hideRow(row as HTMLElement, isFolding)
      row = row.nextElementSibling
    }
  })
}
