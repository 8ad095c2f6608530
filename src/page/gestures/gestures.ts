type GestureEvent = JQuery.TriggeredEvent<any, any, any, any>

/** Hears of a tap, with the element as `this`. The event is the press's end. */
export type TapCallback = (this: HTMLElement, event: GestureEvent) => void

/** Hears of a press that is held; the answer "consumeTapHold" keeps its release from being a tap. */
export type TapHoldCallback = (this: HTMLElement, event: GestureEvent) => unknown

/** What a drag listener learns, and may ask for, beside the synthetic event. */
export interface DragExtra {
  /** The input event that this one was made from. */
  eventSource: GestureEvent
  pageX: number
  pageY: number
  startPageX: number
  startPageY: number
  /** The movement since the last event of the same drag. */
  deltaPageX: number
  deltaPageY: number
  /** Where the drag set out to: 0 is right, 90 up, 180 left, -90 down. */
  originalAngle: number
  touches?: TouchList
  /** Set it to keep the browser from scrolling. */
  preventDefault: boolean
  stopPropagation: boolean
}

export type DragListener = (this: HTMLElement, event: GestureEvent, extra: DragExtra) => void

export interface DragOptions {
  start?: DragListener
  drag?: DragListener
  end?: DragListener
  /** How many pixels a press may wander before it is a drag. */
  threshold?: number
}

export interface SwipeExtra {
  swipeType: 'swipeLeft' | 'swipeRight' | 'swipeUp' | 'swipeDown'
}

/** Hears of one swipe for each drag; the answer "consumeSwipe" ends the drag. */
export type SwipeHandler = (this: HTMLElement, event: GestureEvent, extra: SwipeExtra) => unknown

declare global {
  interface JQuery<TElement = HTMLElement> {
    tap(callback: TapCallback): this
    /** A text is a selector that delegates the gesture; anything else arrives as the event's `data`. */
    tap(selectorOrData: unknown, callback: TapCallback): this
    tapHold(callback: TapHoldCallback): this
    tapHold(selectorOrData: unknown, callback: TapHoldCallback): this
    drag(options: DragOptions): this
    drag(selector: string, options: DragOptions): this
    swipe(handler: SwipeHandler): this
    swipe(selector: string, handler: SwipeHandler): this
  }
}
