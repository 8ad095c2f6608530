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

/** Those of the list itself: a row may hold another list. */
const ROW = '> .zov-listItem:not(.zov-listItem-moreRows)'

/** What a tap is for when it meets one of these in a row. What can only be read is a part of the row. */
const CONTROL = '.field:not(.zov-readOnly, .zov-panelLabelAndMessage), .zov-goLink'

/** Has a list react to taps and other gestures on its rows: one listener serves them all. */
export function enableRowTaps(list: HTMLElement): void {
  enableSwipe($(list), ROW)
  enableTapHold($(list), ROW)
  $(list).tap(ROW, function (event) {
    const { target } = event
    if (target.closest(CONTROL)) return
    // What is around the list, such as a carousel, is not meant.
    event.stopPropagation()
    // The list may have been made anew during the press.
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

/** Tells of the row that was tapped; of none after a tap on something else in the list. */
export function reportSelection(listNode: ZovNode, item: ZovNode | null = null): void {
  if (!acceptEvent()) return
  const key = item?.getStampKey() ?? null
  const event = new SelectionEvent(findKey(listNode.getAttribute('_oldValue')), key === null ? [] : [key])
  processZovEvent(listNode, 'selection', null, undefined, event, 'whenLate')
  listNode.setAttributeResolvedValue('_oldValue', item)
}

/** The key that a row has now; none when it has gone. */
function findKey(item: ZovNode | null | undefined): unknown {
  if (!item) return null
  const key = item.getStampKey()
  return item.getParent()!.getChildren(null, key).includes(item) ? key : null
}
