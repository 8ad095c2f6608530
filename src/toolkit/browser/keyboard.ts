import { KroObj, lateClass } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'

/** An object of the SVG back end. */
interface KeyTarget {
  getObj(): KroDisplayable | undefined
}

interface EventFactory {
  newEvent(event: unknown, context: KroContext): { type: string }
}

/**
 * SVG elements take no key events: the element that holds a drawing hears them for every object within that asked
 * for them, in the order in which they asked.
 */
export const KroHtmlKeyboardListenerUtils = {
  /** Without the focus no key event reaches the host. */
  addTarget(host: HTMLElement, target: KeyTarget): void {
    const targets = targetsOf(host)
    targets.add(target)
    targetsByHost.set(host, targets)
    if (!host.hasAttribute('tabindex')) host.tabIndex = 0
  },

  /** One listener for each phase, so that a host never has two. */
  getListener(useCapture: boolean): (this: HTMLElement, event: Event) => void {
    return useCapture
      ? KroHtmlKeyboardListenerUtils._captureListener
      : KroHtmlKeyboardListenerUtils._bubbleListener
  },

  /** Also takes an event that automation has made and wrapped. */
  _bubbleListener(this: HTMLElement, event: unknown): void {
    deliver(this, event, false)
  },

  _captureListener(this: HTMLElement, event: unknown): void {
    deliver(this, event, true)
  },
}
KroObj.createSubclass(KroHtmlKeyboardListenerUtils, KroObj, 'KroHtmlKeyboardListenerUtils')

const targetsByHost = new WeakMap<HTMLElement, Set<KeyTarget>>()

function deliver(host: HTMLElement, event: unknown, useCapture: boolean): void {
  const factory = lateClass<EventFactory>('KroSvgEventFactory')
  for (const target of targetsOf(host)) {
    const obj = target.getObj()!
    obj.FireListener(factory.newEvent(event, obj.getContext()), useCapture)
  }
}

/** Forgets the objects of drawings that have left the host, and those that are destroyed. */
function targetsOf(host: HTMLElement): Set<KeyTarget> {
  const targets = targetsByHost.get(host) ?? new Set()
  for (const target of targets) {
    const obj = target.getObj()
    if (!obj?._listenerObj || obj.getContext()._root.parentNode !== host) targets.delete(target)
  }
  return targets
}
