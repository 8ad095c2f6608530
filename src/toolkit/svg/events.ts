import {
  KroBaseEvent,
  type KroContext,
  type KroDisplayable,
  KroKeyboardEvent,
  type KroMouseEvent,
  KroObj,
  KroPoint,
  type KroStage,
  KroTouch,
  type KroTouchEvent,
} from '#toolkit'
import { KroSvgDocumentUtils } from './document-utils.ts'
import { findDisplayable } from './elements.ts'

export const KroSvgEventFactory = {
  /** All listeners of a mouse event get the same object, and see the properties that others have set. */
  newEvent(event: Event, context: KroContext): KroBaseEvent {
    if (/^key(down|up)$/.test(event.type)) return new KroSvgKeyboardEvent(event as KeyboardEvent)
    if (/^touch/.test(event.type)) return new KroSvgTouchEvent(event as TouchEvent, context)
    if (context._nativeEvent !== event) {
      context._logicalEvent = new KroSvgMouseEvent(event as MouseEvent)
      context._nativeEvent = event
    }
    return context._logicalEvent as KroSvgMouseEvent
  },

  /** Converts a key event to a mouse event at a position on the stage. */
  generateMouseEventFromKeyboardEvent(
    keyEvent: KroKeyboardEvent,
    context: KroContext,
    type: string,
    stage: KroStage,
    stageX: number,
    stageY: number,
  ): KroSvgMouseEvent {
    const { ctrlKey, altKey, shiftKey } = keyEvent
    const native = mouseEventAt(type, stage, new KroPoint(stageX, stageY), { ctrlKey, altKey, shiftKey })
    const event = KroSvgEventFactory.newEvent(native, context) as KroSvgMouseEvent
    event.target = keyEvent.target
    return event
  },
}
KroObj.createSubclass(KroSvgEventFactory, KroObj, 'KroSvgEventFactory')

export abstract class KroSvgBaseEvent extends KroBaseEvent {
  override Init(event: Event): void {
    super.Init(event.type, KroSvgBaseEvent.FindDisplayable(event.target))
    this._event = event
  }

  static FindDisplayable(elem: EventTarget | null): KroDisplayable | undefined {
    return findDisplayable(elem)
  }
}
KroObj.createSubclass(KroSvgBaseEvent, KroBaseEvent, 'KroSvgBaseEvent')

export class KroSvgMouseEvent extends KroSvgBaseEvent implements KroMouseEvent {
  declare relatedTarget: KroDisplayable | undefined
  declare button: number
  declare ctrlKey: boolean
  declare shiftKey: boolean
  declare pageX: number
  declare pageY: number
  /** Three per notch of the wheel. Positive if the wheel is turned away from the user. */
  declare wheelDelta: number

  constructor(event?: MouseEvent) {
    super()
    if (new.target === KroSvgMouseEvent) this.Init(event!)
  }

  override Init(event: MouseEvent & { wheelDelta?: number }): void {
    super.Init(event)
    this.relatedTarget = KroSvgBaseEvent.FindDisplayable(event.relatedTarget)
    this.button = event.button
    this.ctrlKey = event.ctrlKey || event.metaKey
    this.shiftKey = event.shiftKey
    this.pageX = event.pageX
    this.pageY = event.pageY
    this.wheelDelta = event.wheelDelta ? event.wheelDelta / 40 : event.detail
  }
}
KroObj.createSubclass(KroSvgMouseEvent, KroSvgBaseEvent, 'KroSvgMouseEvent')

/** Creates a click or another mouse event at a position on the stage. */
export function mouseEventAt(
  type: string,
  stage: KroStage,
  { x, y }: KroPoint,
  modifiers?: EventModifierInit,
): MouseEvent {
  const page = KroSvgDocumentUtils.getPageRelativePosition(stage, x, y)
  const [clientX, clientY] = [page.x - window.scrollX, page.y - window.scrollY]
  return new MouseEvent(type, {
    ...modifiers,
    bubbles: true,
    cancelable: true,
    view: window,
    detail: 1,
    clientX,
    clientY,
    screenX: clientX,
    screenY: clientY,
  })
}

/** Native touch events that must not cause a hold or a tap. Shared, so that a block by one listener applies to all. */
const withoutHold = new WeakSet<Event>()
const withoutTap = new WeakSet<Event>()

export class KroSvgTouchEvent extends KroSvgBaseEvent implements KroTouchEvent {
  declare touches: KroTouch[]
  declare targetTouches: KroTouch[]
  declare changedTouches: KroTouch[]
  declare _event: TouchEvent
  declare _context: KroContext

  constructor(event?: TouchEvent, context?: KroContext) {
    super()
    if (new.target === KroSvgTouchEvent) this.Init(event!, context!)
  }

  override Init(event: TouchEvent, context?: any): void {
    super.Init(event)
    if (this.type === 'touchcancel') this.type = 'touchend'
    this.touches = KroSvgTouchEvent.createTouchArray(event.touches)
    this.targetTouches = KroSvgTouchEvent.createTouchArray(event.targetTouches)
    this.changedTouches = KroSvgTouchEvent.createTouchArray(event.changedTouches)
    this._context = context
  }

  static createTouchArray(touches: TouchList): KroTouch[] {
    return Array.from(touches, touch => new KroTouch(touch))
  }

  isInitialTouch(): boolean {
    return this.touches.length === this.changedTouches.length
  }

  blockTouchHold(): void {
    withoutHold.add(this._event)
  }

  isTouchHoldBlocked(): boolean {
    return withoutHold.has(this._event)
  }

  blockTap(): void {
    withoutTap.add(this._event)
  }

  isTapBlocked(): boolean {
    return withoutTap.has(this._event)
  }

  isCancelled(): boolean {
    return this._event.type === 'touchcancel'
  }

  /** The touch manager has to know when an event ends, even if a listener stops it. */
  override stopPropagation(): void {
    super.stopPropagation()
    this._context.getTouchManager().postEventBubble(this)
  }
}
KroObj.createSubclass(KroSvgTouchEvent, KroSvgBaseEvent, 'KroSvgTouchEvent')

export class KroSvgKeyboardEvent extends KroKeyboardEvent {
  constructor(event?: KeyboardEvent) {
    super()
    if (new.target === KroSvgKeyboardEvent) this.Init(event!)
  }

  override Init(event: KeyboardEvent): void {
    const { type, bubbles, cancelable, view, charCode, keyCode, location } = event
    const { ctrlKey, altKey, shiftKey, repeat } = event
    super.Init(
      type,
      bubbles,
      cancelable,
      view,
      charCode,
      keyCode,
      location,
      ctrlKey,
      altKey,
      shiftKey,
      repeat,
    )
    this._event = event
  }
}
KroObj.createSubclass(KroSvgKeyboardEvent, KroKeyboardEvent, 'KroSvgKeyboardEvent')
