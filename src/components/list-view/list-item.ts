import {
  createBlock,
  getClientState,
  getVolatileState,
  isHeard,
  isValueFalse,
  isValueTrue,
  setClientState,
  type TypeHandler,
  type ZovNode,
} from '#page'

/** The attribute of a row's element that contains the row's key. */
export const ROW_KEY = 'data-listViewRk'

/** The class of the handle by which the user moves a row. */
export const HANDLE = 'zov-listItem-handle'

export function createHandle(): HTMLElement {
  return createBlock(HANDLE)
}

/** One row of a list. */
export const listItem: TypeHandler = {
  create(node, id) {
    const row = document.createElement('div')
    row.tabIndex = 0
    if (isValueFalse(node.getAttribute('showLinkIcon'))) {
      row.role = 'listitem'
      row.className = 'zov-listItem-noCaret'
    } else {
      // Screen readers only announce the button if it comes first.
      row.role = 'button listitem'
      row.append(createBlock('zov-listItem-caret'))
    }
    row.classList.toggle('zov-listItem-holdable', isHeard(node, 'tapHold'))
    row.append(...node.renderChildren())
    const list = findList(node)
    if (isValueTrue(list.getAttribute('editMode'))) row.append(createHandle())
    // A list without a collection numbers its rows. When only this row is re-rendered, it keeps its number.
    const key = list === node.getParent() ? node.getStampKey() : null
    row.setAttribute(ROW_KEY, String(key ?? document.getElementById(id)?.getAttribute(ROW_KEY)))
    markSelectedRow(row, node)
    if (getClientState(id)?.isHidden) row.style.display = 'none'
    return row
  },
}

/** Returns the list that an item is shown in. There may be an iterator between them, which has no element. */
function findList(item: ZovNode): ZovNode {
  let list = item.getParent()!
  while (list.isFlattenable()) list = list.getParent()!
  return list
}

/** Marks a row as selected if it is the last one that the user has tapped in this list. */
function markSelectedRow(row: HTMLElement, item: ZovNode): void {
  const list = findList(item)
  const selected: ZovNode | undefined = getVolatileState(list.getId())?.selectedRow
  if (selected === item || (selected && isMadeAnew(selected, item)))
    row.classList.add('zov-listItem-selected')
}

/** Whether an item replaces a former one for the same row. In a plain list there is no way to tell. */
function isMadeAnew(before: ZovNode, item: ZovNode): boolean {
  const isPlain = Array.isArray(item.getParent()!.getAttribute('value'))
  return !isPlain && before.getTag() === item.getTag() && before.getStampKey() === item.getStampKey()
}

/** Shows a row, or hides it below its folded divider. It stays hidden when only this row is re-rendered. */
export function hideRow(row: HTMLElement, isHidden: boolean): void {
  row.style.display = isHidden ? 'none' : ''
  const state = getClientState(row.id)
  if (isHidden || state) setClientState(row.id, { ...state, isHidden })
}
