import $ from 'jquery'
import { act } from '#common-tags'
import {
  _getNonPrimitiveElementData,
  acceptEvent,
  enableSwipe,
  enableTapHold,
  processZovEvent,
  SelectionEvent,
  setVolatileState,
  type ZovNode,
} from '#page'
import { ROW_KEY } from './list-item.ts'

const ROW = '.zov-listItem'

/** Has a list react to taps and other gestures on its rows: one listener serves them all. */
export function enableRowTaps(list: HTMLElement): void {
  enableSwipe($(list), ROW)
  enableTapHold($(list), ROW)
  $(list).tap(ROW, function ({ target }) {
    // The list may have been made anew during the press. Rows without keys are numbered: another may stand there now.
    const isSame = this.contains(target) || target.closest(ROW)?.textContent === this.textContent
    const current = this.closest<HTMLElement>('.zov-listView')
    // A row may hold another list.
    if (!isSame || current?.id !== list.id) return
    // The load-more item looks like a row, but has no node.
    const node = nodeOf(this)
    if (node && !current.classList.contains('zov-listView-editMode')) {
      select(this, current)
      act(this, node)
    }
    if (acceptEvent()) reportSelection(nodeOf(current)!, node?.getStampKey() ?? null)
  })
}

function nodeOf(element: Element): ZovNode | undefined {
  return _getNonPrimitiveElementData(element, 'zovNode')
}

function select(row: HTMLElement, list: HTMLElement): void {
  list.querySelector(':scope > .zov-listItem-selected')?.classList.remove('zov-listItem-selected')
  row.classList.add('zov-listItem-selected')
  setVolatileState(list.id, { selectedRowKey: row.getAttribute(ROW_KEY) })
}

function reportSelection(listNode: ZovNode, key: unknown): void {
  const event = new SelectionEvent(listNode.getAttribute('_oldValue'), key === null ? [] : [key])
  processZovEvent(listNode, 'selection', null, undefined, event)
  listNode.setAttributeResolvedValue('_oldValue', key)
}
