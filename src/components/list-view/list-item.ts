import {
  createBlock,
  getClientState,
  getVolatileState,
  isValueFalse,
  isValueTrue,
  setClientState,
  type TypeHandler,
  type ZovNode,
} from '#page'

/** The attribute by which a row's element tells its key. */
export const ROW_KEY = 'data-listViewRk'

/** By its handle the user moves a row. */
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
      // Screen readers tell of the button only when it comes first.
      row.role = 'button listitem'
      row.append(createBlock('zov-listItem-caret'))
    }
    row.append(...node.renderChildren())
    if (isValueTrue(node.getParent()!.getAttribute('editMode'))) row.append(createHandle())
    // Rendered again by itself, a row without a collection keeps the position that the list has given it.
    const key = node.getStampKey() ?? document.getElementById(id)?.getAttribute(ROW_KEY)
    row.setAttribute(ROW_KEY, String(key))
    markSelectedRow(row, node)
    if (getClientState(id)?.isHidden) row.style.display = 'none'
    return row
  },
}

/** Marks the row that the user has tapped last in this list. */
function markSelectedRow(row: HTMLElement, item: ZovNode): void {
  const list = item.getParent()!
  const selected: ZovNode | undefined = getVolatileState(list.getId())?.selectedRow
  if (selected === item || (selected && isMadeAnew(selected, item)))
    row.classList.add('zov-listItem-selected')
}

/** Whether an item stands for the same row as one of an earlier list. In a plain list nothing tells. */
function isMadeAnew(before: ZovNode, item: ZovNode): boolean {
  const isPlain = Array.isArray(item.getParent()!.getAttribute('value'))
  return !isPlain && before.getTag() === item.getTag() && before.getStampKey() === item.getStampKey()
}

/** Hides a row under its folded divider, also when it is rendered again by itself. */
export function hideRow(row: HTMLElement, isHidden: boolean): void {
  row.style.display = isHidden ? 'none' : ''
  const state = getClientState(row.id)
  if (isHidden || state) setClientState(row.id, { ...state, isHidden })
}
