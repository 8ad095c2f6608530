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
export function enableRowTaps(listNode: ZovNode, list: HTMLElement): void {
  enableSwipe($(list), ROW)
  enableTapHold($(list), ROW)
  $(list).tap(ROW, function () {
    // A row may hold another list.
    if (this.closest('.zov-listView') !== list) return
    // The load-more item looks like a row, but has no node.
    const node: ZovNode | undefined = _getNonPrimitiveElementData(this, 'zovNode')
    if (node && !list.classList.contains('zov-listView-editMode')) {
      select(this, list)
      act(this, node)
    }
    if (acceptEvent()) reportSelection(listNode, node?.getStampKey() ?? null)
  })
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
