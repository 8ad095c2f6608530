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
 * SVG elements receive no key events. Instead, the element that holds a drawing passes them to every object in the
 * drawing that has asked for them, in the order in which the objects asked.
 */
export const KroHtmlKeyboardListenerUtils = {
  /** Also makes the host focusable, as it receives key events only while it has the focus. */
  addTarget(host: HTMLElement, target: KeyTarget): void {
    const targets = targetsOf(host)
    targets.add(target)
    targetsByHost.set(host, targets)
    if (!host.hasAttribute('tabindex')) host.tabIndex = 0
  },

  /** Returns the same listener every time, so that a host never has more than one for each phase. */
  getListener(useCapture: boolean): (this: HTMLElement, event: Event) => void {
    return useCapture
      ? KroHtmlKeyboardListenerUtils._captureListener
      : KroHtmlKeyboardListenerUtils._bubbleListener
  },

  /** Also accepts wrapped events, which automation creates. */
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

/** Returns the host's targets, after removing those that are destroyed or whose drawings have left the host. */
function targetsOf(host: HTMLElement): Set<KeyTarget> {
  const targets = targetsByHost.get(host) ?? new Set()
  for (const target of targets) {
    const obj = target.getObj()
    if (!obj?._listenerObj || obj.getContext()._root.parentNode !== host) targets.delete(target)
  }
  return targets
}
