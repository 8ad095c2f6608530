import $ from 'jquery'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import { blurFocusedInput } from './focus.ts'
import {
  followPress,
  isForListener,
  keepTrack,
  onPress,
  type Pointer,
  type PressEvent,
  pending,
  pointerOf,
  SLOP,
} from './press.ts'

/**
 * Called with the element as `this`. The event is the one that ended the press: preventing its default keeps the
 * browser from clicking what is there, and stopping its propagation keeps ancestors from being tapped.
 */
type TapCallback = (this: HTMLElement, event: JQuery.TriggeredEvent) => void

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * Calls back when the element is tapped or clicked, or pressed by key. An element that may be re-rendered during
     * the press needs an id, by which its replacement is found.
     */
    tap(callback: TapCallback): this
    /** A string is a selector for the descendants to tap. Anything else becomes the event's `data`. */
    tap(selectorOrData: unknown, callback: TapCallback): this
  }
}

$.fn.tap = function (this: JQuery, first: unknown, second?: TapCallback) {
  const [scope, callback] = second ? [first, second] : [undefined, first as TapCallback]
  const selector = typeof scope === 'string' ? scope : undefined
  const click = (event: JQuery.TriggeredEvent) => {
    // A click without a press comes from the keyboard or from assistive technology.
    if (event.detail === 0 && isForListener(event)) callBack(callback, event.currentTarget, event)
  }
  onPress(this, (press, event) => addTap(press, event, selector, callback), scope)
  return this.on({ click, keydown: clickByKey }, scope as string)
}

interface Tap {
  /** Returns the pressed element, or null if it has been removed. */
  find(): HTMLElement | null
  /** The element that has the listener, and its selector for descendants. */
  root: Node
  selector: string | undefined
  data: unknown
  callback: TapCallback
}

/** One press with the elements that it may tap, innermost first. */
interface Press {
  start: PressEvent
  taps: Tap[]
}

let latest: Press | undefined

function addTap(
  start: PressEvent,
  event: JQuery.TriggeredEvent,
  selector: string | undefined,
  callback: TapCallback,
): void {
  if (latest?.start !== start) latest = beginPress(start)
  const { currentTarget, delegateTarget: root, data } = event
  latest.taps.push({ find: keepTrack(currentTarget), root, selector, data, callback })
}

function beginPress(start: PressEvent): Press {
  const press: Press = { start, taps: [] }
  pending.taps.add(press)
  followPress(start, {
    end(event, pointer) {
      if (pending.taps.delete(press) && event.type !== 'touchcancel') release(press, event, pointer)
    },
  })
  blurFocusedInput(start.target)
  return press
}

function release({ start, taps }: Press, end: PressEvent, pointer: Pointer): void {
  const { pageX, pageY } = pointerOf(start)
  const inPlace = Math.abs(pointer.pageX - pageX) <= SLOP && Math.abs(pointer.pageY - pageY) <= SLOP
  // A message may have opened during the press because the text just typed was invalid. It blocks taps outside it.
  const modal = Array.from(document.querySelectorAll(':modal')).at(-1)
  for (const tap of taps) {
    // Something that has appeared during the press, such as the loading indicator, may cover the element now.
    const element = end.type === 'touchend' || inPlace ? tap.find() : elementUnder(end.target, tap)
    if (!element || (modal && !modal.contains(element))) continue
    const event = $.Event(
      end as any,
      {
        currentTarget: element,
        data: tap.data,
        // The release itself still reaches listeners that wait for the end of the press.
        stopPropagation: () => (event.isPropagationStopped = () => true),
      } as any,
    ) as unknown as JQuery.TriggeredEvent
    callBack(tap.callback, element, event)
    if (event.isPropagationStopped()) return
  }
}

/** Returns the element where the mouse was released, if the same listener serves it. */
function elementUnder(target: EventTarget | null, { root, selector }: Tap): HTMLElement | null {
  if (!root.contains(target as Node)) return null
  if (!selector) return root as HTMLElement
  const served = $(root as HTMLElement)
    .find(selector)
    .get()
  return served.findLast(element => element.contains(target as Node)) ?? null
}

/** Requests the loading indicator, which only appears if the callback starts work that outlasts the callback. */
function callBack(callback: TapCallback, element: HTMLElement, event: JQuery.TriggeredEvent): void {
  showLoadingIndicator()
  try {
    callback.call(element, event)
  } finally {
    hideLoadingIndicator()
  }
}

const HAS_KEYS_OF_ITS_OWN = 'a[href], button, input, select, textarea, [contenteditable], [role=slider]'

/** Lets the user press other focused elements by key, like buttons. */
function clickByKey(event: JQuery.TriggeredEvent): void {
  const element: HTMLElement = event.currentTarget
  if (event.target !== element || (event.key !== 'Enter' && event.key !== ' ')) return
  if (event.isDefaultPrevented() || element.matches(HAS_KEYS_OF_ITS_OWN)) return
  event.preventDefault()
  if (!(event.originalEvent as KeyboardEvent | undefined)?.repeat) element.click()
}
