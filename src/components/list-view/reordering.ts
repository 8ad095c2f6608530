import $ from 'jquery'
import {
  createBlock,
  createIterator,
  type DragListener,
  getElementTop,
  getRowKeys,
  MoveEvent,
  markNodeForUpdate,
  motionTime,
  nodeOf,
  processZovEvent,
  SLOP,
  type ZovNode,
} from '#page'
import { createHandle, HANDLE, ROW_KEY } from './list-item.ts'
import { noteDisplacedRows } from './row-elements.ts'

/** How close to an edge a row scrolls the list, in pixels, and how fast at the edge itself, in pixels per second. */
const EDGE = 40
const SPEED = 800

/** Adds or removes the handles by which the user moves rows. */
export function switchEditMode(list: HTMLElement, isEditing: boolean): void {
  list.classList.toggle('zov-listView-editMode', isEditing)
  for (const row of list.querySelectorAll(':scope > .zov-listItem:not(.zov-listItem-moreRows)')) {
    const handle = row.querySelector(`:scope > .${HANDLE}`)
    if (!isEditing) handle?.remove()
    else if (!handle) row.append(createHandle())
  }
}

/** A row that the user is moving. */
interface Drag {
  list: HTMLElement
  /** The element that scrolls at its edges: the list or, if all rows fit into that, an element around it. */
  scroller: HTMLElement
  row: HTMLElement
  /** Marks where the row will be dropped. */
  spacer: HTMLElement
  height: number
  lowestTop: number
  startPageY: number
  pageY: number
}

/** The current drag. It continues when the list is re-rendered. */
let drag: Drag | undefined

/** Lets the user move rows by their handles. The list's node raises a "move" event when a row is dropped. */
export function enableReordering(node: ZovNode, list: HTMLElement): void {
  const step: DragListener = (event, extra) => {
    extra.preventDefault = true
    extra.stopPropagation = true
    event.preventDefault()
    event.stopPropagation()
    if (!drag) return
    if (drag.list !== list) takeOver(drag, list)
    drag.pageY = extra.pageY
    placeRow(drag)
  }
  $(list).drag(`> .zov-listItem > .${HANDLE}`, {
    start(_event, { pageY }) {
      drag = pickUp(this.parentElement!, list, pageY)
      scrollAtEdge(drag)
    },
    drag: step,
    end() {
      if (!drag) return
      const event = new MoveEvent(keyOf(drag.row), findFollowingKey(node, drag))
      drop(drag)
      drag = undefined
      noteDisplacedRows(node)
      processZovEvent(node, 'move', null, undefined, event).always(() => {
        // The list then shows the order that the model has, which may have rejected the move.
        if (node.isAttributeDefined('value')) markNodeForUpdate(node, { value: true })
        // The rows of an iterator return to that order when the list is rendered again.
        else if (node.getChildren().some(child => child.isFlattenable()))
          markNodeForUpdate(node, { editMode: true })
      })
    },
  })
}

function pickUp(row: HTMLElement, list: HTMLElement, pageY: number): Drag {
  const height = row.offsetHeight
  const spacer = createBlock('zov-listItem zov-listItem-drop-spacer')
  const lowestTop = list.scrollHeight + 1 + height / 2
  row.classList.add('move')
  const drag = { list, scroller: list, row, spacer, height, lowestTop, startPageY: pageY, pageY }
  takeOver(drag, list)
  return drag
}

function takeOver(drag: Drag, list: HTMLElement): void {
  drag.list = list
  drag.scroller = findScroller(list)
  list.classList.add('notSelect')
  drag.row.after(drag.spacer)
}

function findScroller(list: HTMLElement): HTMLElement {
  const around = [...$(list).parents('.zov-scrollable')]
  return [list, ...around].find(element => element.scrollHeight > element.clientHeight) ?? list
}

/** Moves the row to the finger, and the spacer to where the row would be dropped. */
function placeRow({ list, row, spacer, height, lowestTop, pageY }: Drag): void {
  const middle = pageY - getElementTop(list) + list.scrollTop
  row.style.top = `${Math.min(lowestTop, middle - height / 2)}px`
  const other = findRowAt(row.offsetTop + height / 2, spacer)
  if (!other) return
  const isAbove = row.offsetTop + height / 2 <= other.offsetTop + other.offsetHeight / 2
  other[isAbove ? 'before' : 'after'](spacer)
}

/** Returns the row at a height of the list. The search starts at the spacer, since there may be many rows. */
function findRowAt(height: number, spacer: HTMLElement): HTMLElement | undefined {
  const next = height < spacer.offsetTop ? 'previousElementSibling' : 'nextElementSibling'
  let row = spacer[next] as HTMLElement | null
  for (; row; row = row[next] as HTMLElement | null) {
    const isPlace = row.matches('.zov-listItem:not(.move, .zov-listItem-moreRows)') && row.offsetHeight > 0
    if (!isPlace) continue
    const bottom = row.offsetTop + row.offsetHeight
    if (height >= row.offsetTop && height <= bottom) return row
    if (next === 'previousElementSibling' ? height > bottom : height < row.offsetTop) return undefined
  }
  return undefined
}

/** Scrolls while the row is held near an edge, until it is dropped, or removed from the page. */
function scrollAtEdge(held: Drag, before = performance.now()): void {
  requestAnimationFrame(now => {
    if (drag !== held) return
    if (!held.row.isConnected) {
      held.spacer.remove()
      endScrolling(held)
      drag = undefined
      return
    }
    const speed = findSpeed(held)
    held.list.dataset['stop'] = String(speed === 0)
    if (speed !== 0) {
      const way = (speed * (now - before)) / 1000
      held.scroller.scrollTop += Math.min(way, findRest(held))
      placeRow(held)
    }
    scrollAtEdge(held, now)
  })
}

/** Returns how far the list extends below its visible part. The dragged row itself may be held even lower. */
function findRest({ list, scroller, row }: Drag): number {
  const last = list.lastElementChild === row ? row.previousElementSibling : list.lastElementChild
  return Math.max(0, last!.getBoundingClientRect().bottom - scroller.getBoundingClientRect().bottom)
}

/**
 * Returns the scrolling speed, which increases towards the edge. Negative values scroll up. A row may be picked up near
 * an edge, so the list only scrolls in the direction in which the user has moved the row.
 */
function findSpeed({ scroller, height, startPageY, pageY }: Drag): number {
  if (Math.abs(pageY - startPageY) <= SLOP) return 0
  const above = pageY - height / 2 - getElementTop(scroller)
  const below = scroller.offsetHeight - above - height
  const speedAt = (distance: number) => SPEED * Math.min(1, Math.max(0, 1 - distance / EDGE))
  return pageY < startPageY ? -speedAt(above) : speedAt(below)
}

/** Returns the key of the row that will follow the moved one. It may be the first row that is not loaded yet. */
function findFollowingKey(node: ZovNode, { row, spacer }: Drag): unknown {
  for (let next = spacer.nextElementSibling; next; next = next.nextElementSibling) {
    if (next !== row && next.hasAttribute(ROW_KEY)) return keyOf(next)
  }
  const items = node.getAttribute('value')
  return items ? createIterator(items).keyAt(getRowKeys(node).length) : null
}

function keyOf(row: Element): unknown {
  return nodeOf(row)?.getStampKey() ?? null
}

/** Drops the row, and animates it from where it was released to its new place. */
function drop(drag: Drag): void {
  const { row, spacer } = drag
  endScrolling(drag)
  const before = getElementTop(row)
  spacer.replaceWith(row)
  row.classList.remove('move')
  row.style.top = ''
  row.animate(
    { translate: [`0 ${before - getElementTop(row)}px`, '0 0'] },
    { duration: motionTime(200), easing: 'ease' },
  )
}

function endScrolling({ list }: Drag): void {
  list.classList.remove('notSelect')
  list.dataset['stop'] = 'true'
}
