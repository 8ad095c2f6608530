import { KroAgent } from '../browser/agent.ts'
import { KroObj } from '../core/obj.ts'
import type { KroDisplayable } from '../display/displayable.ts'

/** The event that listeners of display objects receive: a browser event whose target is a display object. */
export class KroBaseEvent extends KroObj {
  declare type: string
  declare target: KroDisplayable | undefined
  /** The browser event that this one wraps, if any. */
  declare _event: Event | undefined

  Init(type: any, target?: any, ..._args: any[]): void {
    this.type = type
    this.target = target
  }

  getNativeEvent(): Event | undefined {
    return this._event
  }

  /** Prevents the browser's default action, such as scrolling or turning a touch into a click. */
  preventDefault(): void {
    if (this._event?.cancelable) this._event.preventDefault()
  }

  /** Keeps the event from ancestors, and prevents the browser's default action. */
  stopPropagation(): void {
    this._event?.stopPropagation()
    this.preventDefault()
  }
}
KroObj.createSubclass(KroBaseEvent, KroObj, 'KroBaseEvent')

type KeyboardEventArgs = [
  type?: string,
  bubbles?: boolean,
  cancelable?: boolean,
  view?: Window | null,
  charCode?: number,
  keyCode?: number,
  keyLocation?: number,
  ctrlKey?: boolean,
  altKey?: boolean,
  shiftKey?: boolean,
  repeat?: boolean,
  locale?: string,
]

export class KroKeyboardEvent extends KroBaseEvent {
  static readonly ENTER = 13
  static readonly SHIFT = 16
  static readonly CONTROL = 17
  static readonly ESCAPE = 27
  static readonly SPACE = 32
  static readonly PAGE_UP = 33
  static readonly PAGE_DOWN = 34
  static readonly END = 35
  static readonly HOME = 36
  static readonly LEFT_ARROW = 37
  static readonly UP_ARROW = 38
  static readonly RIGHT_ARROW = 39
  static readonly DOWN_ARROW = 40
  static readonly DELETE = 46
  static readonly ZERO = 48
  static readonly A = 65
  static readonly M = 77
  static readonly NUMPAD_ZERO = 96
  static readonly NUMPAD_PERIOD = 110
  static readonly PERIOD = 190
  static readonly FORWARD_SLASH = 191
  static readonly OPEN_BRACKET = 219
  static readonly BACK_SLASH = 220
  static readonly CLOSE_BRACKET = 221

  /** The codes of these keys differ between browsers. Use the functions below to check for them. */
  static readonly WEBKIT_MINUS = 189
  static readonly WEBKIT_EQUALS = 187
  static readonly GECKO_PLUS = 107
  static readonly GECKO_MINUS = 109
  static readonly GECKO_EQUALS = 61
  static readonly GECKO_UNDERSCORE = 0

  declare bubbles: boolean | undefined
  declare cancelable: boolean | undefined
  declare view: Window | null | undefined
  declare charCode: number | undefined
  declare keyCode: number | undefined
  declare keyLocation: number | undefined
  declare ctrlKey: boolean | undefined
  declare altKey: boolean | undefined
  declare shiftKey: boolean | undefined
  declare repeat: boolean | undefined
  declare locale: string | undefined

  constructor(...args: KeyboardEventArgs) {
    super()
    if (new.target === KroKeyboardEvent) this.Init(...args)
  }

  override Init(...args: any[]): void {
    const [type, bubbles, cancelable, view, charCode, keyCode, keyLocation, ...rest] =
      args as KeyboardEventArgs
    const [ctrlKey, altKey, shiftKey, repeat, locale] = rest
    super.Init(type)
    Object.assign(this, { bubbles, cancelable, view, charCode, keyCode, keyLocation })
    Object.assign(this, { ctrlKey, altKey, shiftKey, repeat, locale })
  }

  static isPlus(event: KroKeyboardEvent): boolean {
    return isKey(event, KroKeyboardEvent.GECKO_PLUS, KroKeyboardEvent.WEBKIT_EQUALS, true)
  }

  static isEquals(event: KroKeyboardEvent): boolean {
    return isKey(event, KroKeyboardEvent.GECKO_EQUALS, KroKeyboardEvent.WEBKIT_EQUALS, false)
  }

  static isMinus(event: KroKeyboardEvent): boolean {
    return isKey(event, KroKeyboardEvent.GECKO_MINUS, KroKeyboardEvent.WEBKIT_MINUS, false)
  }

  static isUnderscore(event: KroKeyboardEvent): boolean {
    return isKey(event, KroKeyboardEvent.GECKO_UNDERSCORE, KroKeyboardEvent.WEBKIT_MINUS, true)
  }
}
KroObj.createSubclass(KroKeyboardEvent, KroBaseEvent, 'KroKeyboardEvent')

function isKey(event: KroKeyboardEvent, geckoCode: number, webkitCode: number, hasShift: boolean): boolean {
  const code = KroAgent.getAgent().isGecko() ? geckoCode : webkitCode
  return event.keyCode === code && !!event.shiftKey === hasShift
}

type MouseEventArgs = [
  type?: string,
  bubbles?: boolean,
  cancelable?: boolean,
  view?: Window | null,
  detail?: number,
  pageX?: number,
  pageY?: number,
  clientX?: number,
  clientY?: number,
  ctrlKey?: boolean,
  altKey?: boolean,
  shiftKey?: boolean,
  metaKey?: boolean,
  button?: number,
  relatedTarget?: KroDisplayable,
]

/** The fields that listeners may rely on are required; a back end may leave out the others. */
export class KroMouseEvent extends KroBaseEvent {
  static readonly CLICK = 'click'

  declare pageX: number
  declare pageY: number
  /** Also true for the command key. */
  declare ctrlKey: boolean
  declare shiftKey: boolean
  declare button: number
  /** The object that the pointer came from or is going to. */
  declare relatedTarget: KroDisplayable | undefined
  /** Whether the innermost component has already set the candidate for a drag. */
  declare dragSourceSet?: boolean

  declare bubbles?: boolean
  declare cancelable?: boolean
  declare view?: Window | null
  declare detail?: number
  declare clientX?: number
  declare clientY?: number
  declare altKey?: boolean
  declare metaKey?: boolean

  constructor(...args: MouseEventArgs) {
    super()
    if (new.target === KroMouseEvent) this.Init(...args)
  }

  override Init(...args: any[]): void {
    const [type, bubbles, cancelable, view, detail, pageX, pageY, ...rest] = args as MouseEventArgs
    const [clientX, clientY, ctrlKey, altKey, shiftKey, metaKey, button, relatedTarget] = rest
    super.Init(type)
    Object.assign(this, { bubbles, cancelable, view, detail, pageX, pageY, clientX, clientY })
    Object.assign(this, { ctrlKey: ctrlKey || metaKey, altKey, shiftKey, metaKey, button, relatedTarget })
  }
}
KroObj.createSubclass(KroMouseEvent, KroBaseEvent, 'KroMouseEvent')

/** A touch event from a back end. A touch that the system cancels arrives as "touchend". */
export abstract class KroTouchEvent extends KroBaseEvent {
  /** All fingers that are down. */
  declare touches: KroTouch[]
  /** The fingers that started on the event's target element. */
  declare targetTouches: KroTouch[]
  /** The fingers that were put down, moved or lifted. */
  declare changedTouches: KroTouch[]

  /** Whether no finger was down before. */
  abstract isInitialTouch(): boolean
  /** Prevents a touch and hold from starting with this event. */
  abstract blockTouchHold(): void
  abstract isTouchHoldBlocked(): boolean
  /** Marks the tap as handled, so that no other component acts on it. */
  abstract blockTap(): void
  abstract isTapBlocked(): boolean
  /** Whether the system cancelled the touch, rather than the user lifting the finger. */
  abstract isCancelled(): boolean
}
KroObj.createSubclass(KroTouchEvent, KroBaseEvent, 'KroTouchEvent')

/** One finger, with the values of the browser's `Touch`. */
export class KroTouch extends KroObj {
  declare clientX: number
  declare clientY: number
  declare screenX: number
  declare screenY: number
  declare pageX: number
  declare pageY: number
  /** The element that the touch started on. */
  declare target: EventTarget
  declare identifier: number

  constructor(touch?: Touch) {
    super()
    if (new.target === KroTouch) this.Init(touch!)
  }

  Init(touch: Touch): void {
    const { clientX, clientY, screenX, screenY, pageX, pageY, target } = touch
    Object.assign(this, { clientX, clientY, screenX, screenY, pageX, pageY, target })
    const identifier = Number.parseInt(String(touch.identifier), 10)
    this.identifier = Number.isNaN(identifier) ? 1 : identifier
  }
}
KroObj.createSubclass(KroTouch, KroObj, 'KroTouch')
