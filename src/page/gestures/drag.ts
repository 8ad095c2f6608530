import $ from 'jquery'
import { followPress, keepTrack, onPress, type PressEvent, pending, pointerOf, SLOP } from './press.ts'

/**
 * What a drag listener receives besides the synthetic event, and what it may request. Positions are those on the page.
 */
export interface DragExtra {
  /** The input event that caused this one. */
  eventSource: PressEvent
  pageX: number
  pageY: number
  startPageX: number
  startPageY: number
  /** The distance from the previous event of the same drag. */
  deltaPageX: number
  deltaPageY: number
  /** The direction in which the drag began, in degrees: 0 right, 90 up, 180 left, -90 down. */
  originalAngle: number
  touches?: TouchList
  /** Set by a listener that moves something itself: the page does not scroll, and no ancestor is dragged or swiped. */
  preventDefault: boolean
  /** Like `preventDefault`, except that the page may scroll. */
  stopPropagation: boolean
}

export type DragListener = (this: HTMLElement, event: JQuery.TriggeredEvent, extra: DragExtra) => void

export interface DragOptions {
  start?: DragListener
  drag?: DragListener
  end?: DragListener
  /** How many pixels a press may move before it becomes a drag. Defaults to 5. */
  threshold?: number
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Triggers "dragstart", "drag" and "dragend" on the element while a press moves. The events bubble. */
    drag(options: DragOptions): this
    drag(selector: string | undefined, options: DragOptions): this
  }
}

$.fn.drag = function (this: JQuery, first: string | DragOptions | undefined, second?: DragOptions) {
  const [selector, options] = second ? [first as string, second] : [undefined, first as DragOptions]
  const { start, drag, end, threshold = SLOP } = options
  const listeners = { dragstart: start, drag, dragend: end }
  for (const [type, listener] of Object.entries(listeners))
    if (listener) this.on(type, selector, ours(listener))
  onPress(this, (press, event) => track(press, event.currentTarget, threshold), selector)
  return this
}

/**
 * Ignores the browser's events of the same names, which are for dragging links and files. Also ignores events that
 * bubble up from descendants, as the element has its own drag for each press.
 */
function ours(listener: DragListener) {
  return function (this: HTMLElement, event: JQuery.TriggeredEvent, extra?: DragExtra) {
    if (extra && event.target === this) listener.call(this, event, extra)
  }
}

function track(press: PressEvent, pressed: HTMLElement, threshold: number): void {
  const drag = {}
  const find = keepTrack(pressed)
  /** What is dragged: the pressed element or, if it was re-rendered before it moved, the new one. */
  let element = pressed
  pending.drags.add(drag)

  const { pageX: startPageX, pageY: startPageY } = pointerOf(press)
  /** The position of the previous event; absent until the press has become a drag. */
  let last: { pageX: number; pageY: number } | undefined
  let originalAngle = 0

  const raise = (type: string, eventSource: PressEvent, pageX: number, pageY: number): void => {
    const extra: DragExtra = {
      eventSource,
      pageX,
      pageY,
      startPageX,
      startPageY,
      deltaPageX: pageX - (last?.pageX ?? pageX),
      deltaPageY: pageY - (last?.pageY ?? pageY),
      originalAngle,
      touches: 'touches' in eventSource ? eventSource.touches : undefined,
      preventDefault: false,
      stopPropagation: false,
    }
    last = { pageX, pageY }
    $(element).trigger(type, [extra])
    if (type === 'dragstart') return
    if (extra.preventDefault && eventSource.cancelable) eventSource.preventDefault()
    // Stops the drags of ancestors, which listen on the same target. They still need the release that ends the press.
    const isTaken = extra.preventDefault || extra.stopPropagation
    if (isTaken && type === 'drag') eventSource.stopImmediatePropagation()
  }

  followPress(press, {
    move(move, { pageX, pageY }) {
      const [right, up] = [pageX - startPageX, startPageY - pageY]
      const isDrag = last || Math.abs(right) > threshold || Math.abs(up) > threshold
      if (!isDrag || !pending.drags.has(drag)) return
      pending.taps.clear()
      pending.holds.clear()
      // Something inside already follows the finger, such as the needle of a gauge.
      if (move.defaultPrevented) return
      if (!last) {
        element = find() ?? pressed
        originalAngle = (Math.atan2(up, right) * 180) / Math.PI
        raise('dragstart', press, startPageX, startPageY)
      }
      raise('drag', move, pageX, pageY)
    },
    end(release) {
      if (pending.drags.delete(drag) && last) raise('dragend', release, last.pageX, last.pageY)
    },
  })
}
