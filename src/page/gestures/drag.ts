import $ from 'jquery'
import { followPress, onPress, type PressEvent, pending, pointerOf, SLOP } from './press.ts'

/** What a drag listener learns beside the synthetic event, and what it may ask for. Positions are on the page. */
export interface DragExtra {
  /** The input event that this one was made from. */
  eventSource: PressEvent
  pageX: number
  pageY: number
  startPageX: number
  startPageY: number
  /** The way since the last event of the same drag. */
  deltaPageX: number
  deltaPageY: number
  /** Where the drag set out to, in degrees: 0 right, 90 up, 180 left, -90 down. */
  originalAngle: number
  touches?: TouchList
  /** Set by a listener that moves something itself: the page does not scroll, and nothing around is dragged or swiped. */
  preventDefault: boolean
  /** The same where the page may scroll. */
  stopPropagation: boolean
}

export type DragListener = (this: HTMLElement, event: JQuery.TriggeredEvent, extra: DragExtra) => void

export interface DragOptions {
  start?: DragListener
  drag?: DragListener
  end?: DragListener
  /** How many pixels a press may wander before it is a drag; 5 when absent. */
  threshold?: number
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Raises "dragstart", "drag" and "dragend" on the element while a press moves. They bubble. */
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
 * The browser has events of the same names, for dragging links and files. Those of elements inside bubble up to here, but
 * for each press the element has a drag of its own.
 */
function ours(listener: DragListener) {
  return function (this: HTMLElement, event: JQuery.TriggeredEvent, extra?: DragExtra) {
    if (extra && event.target === this) listener.call(this, event, extra)
  }
}

function track(press: PressEvent, element: HTMLElement, threshold: number): void {
  const drag = {}
  pending.drags.add(drag)

  const { pageX: startPageX, pageY: startPageY } = pointerOf(press)
  /** Where the last event was; absent until the press has become a drag. */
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
    // The drags of the elements around listen in the same place. A release goes on to them: it ends the press.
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
      // Something inside moves with the finger, such as the hand of a gauge.
      if (move.defaultPrevented) return
      if (!last) {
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
