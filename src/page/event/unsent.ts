import { elementOf } from '../node/elements.ts'
import { isInPage } from '../node/row-context.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { isFailing, markFailing, unmarkFailing } from '../validation/marks.ts'

/**
 * Keeps track of values that the user has entered and that have not reached the model. A command must not act without
 * them: it would store, or show on the next page, something other than what the user sees.
 */

/** How many values have failed to reach the model so far. */
let losses = 0

/** The controls that still show such a value, each with a function that sends it again. */
const unsent = new Map<ZovNode, () => void>()

/** Records that a value has not reached the model. The user has already been told. */
export function noteLoss(): void {
  losses++
}

/**
 * Records that a control still shows a value which the model does not have: a text that cannot be read, or one that
 * could not be written. `send` tries again, or tells the user again what is wrong with it.
 */
export function noteUnsent(control: ZovNode, send: () => void): void {
  noteLoss()
  unsent.set(control, send)
  markFailing(control)
}

export function isUnsent(control: ZovNode): boolean {
  return unsent.has(control)
}

/** Whether the user has been told about the control's unsent value, and has left it as it is to do something else. */
export function isKnownUnsent(control: ZovNode): boolean {
  return unsent.has(control) && isFailing(control)
}

/**
 * Sends all unsent values again. Call the returned function when all queued work is done: it returns whether every
 * value has reached the model since, including those that were already being written.
 */
export function sendAgain(): () => boolean {
  const before = losses
  for (const [control, send] of [...unsent]) {
    const element = isInPage(control) && elementOf(control)
    // A hidden control keeps its value, as it may be shown again.
    if (element && element.getClientRects().length === 0) continue
    unsent.delete(control)
    unmarkFailing(control)
    if (element) send()
  }
  return () => losses === before
}
