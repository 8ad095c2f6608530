import $ from 'jquery'
import { act } from '#common-tags'
import {
  acceptEvent,
  enableSwipe,
  enableTapHold,
  nodeOf,
  processZovEvent,
  SelectionEvent,
  setVolatileState,
  type ZovNode,
} from '#page'
import { HANDLE } from './list-item.ts'

/** Only the rows of the list itself, since a row may contain another list. */
const ROW = '> .zov-listItem:not(.zov-listItem-moreRows)'

/** The controls in a row that handle taps themselves. Read-only fields are treated as a part of the row. */
const CONTROL = '.field:not(.zov-readOnly, .zov-panelLabelAndMessage), .zov-goLink'

/** Handles taps and other gestures on the rows of a list. The listeners are on the list itself. */
export function enableRowTaps(list: HTMLElement): void {
  enableSwipe($(list), ROW)
  enableTapHold($(list), ROW, `.${HANDLE}`)
  $(list).tap(ROW, function (event) {
    const { target } = event
    if (target.closest(CONTROL)) return
    // The tap is not meant for anything around the list, such as a carousel.
    event.stopPropagation()
    // The list may have been re-rendered during the press.
    const current = this.parentElement!
    const node = nodeOf(this)!
    if (!current.classList.contains('zov-listView-editMode')) {
      select(this, current)
      act(this, node)
    }
    reportSelection(nodeOf(current)!, node)
  })
}

function select(row: HTMLElement, list: HTMLElement): void {
  list.querySelector(':scope > .zov-listItem-selected')?.classList.remove('zov-listItem-selected')
  row.classList.add('zov-listItem-selected')
  setVolatileState(list.id, { selectedRow: nodeOf(row) })
}

/** Reports the row that was tapped, or none after a tap on something else in the list. */
export function reportSelection(listNode: ZovNode, item: ZovNode | null = null): void {
  if (!acceptEvent()) return
  const key = item?.getStampKey() ?? null
  const event = new SelectionEvent(findKey(listNode.getAttribute('_oldValue')), key === null ? [] : [key])
  processZovEvent(listNode, 'selection', null, undefined, event, 'whenLate')
  listNode.setAttributeResolvedValue('_oldValue', item)
}

/** Returns the current key of a row, or null if the row was removed. */
function findKey(item: ZovNode | null | undefined): unknown {
  if (!item) return null
  const key = item.getStampKey()
  return item.getParent()!.getChildren(null, key).includes(item) ? key : null
}
