import { elementOf } from '../node/elements.ts'
import { isInPage } from '../node/row-context.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { isFailing, markFailing, unmarkFailing } from '../validation/marks.ts'

/**
 * Values that the user has entered and the model has not got. A command must not act without them: it would store, or show
 * on the next page, something else than what he sees.
 */

/** How many values have been lost on their way, ever. */
let losses = 0

/** What the controls go on showing, and how each hands it over again. */
const unsent = new Map<ZovNode, () => void>()

/** A value has not reached the model. The user has been told. */
export function noteLoss(): void {
  losses++
}

/**
 * The control goes on showing what the model has not got: a text that cannot be read, or whose writing has failed. `send`
 * tries again, or tells the user again what is wrong with it.
 */
export function noteUnsent(control: ZovNode, send: () => void): void {
  noteLoss()
  unsent.set(control, send)
  markFailing(control)
}

export function isUnsent(control: ZovNode): boolean {
  return unsent.has(control)
}

/** Whether the user has been told of that, and has left the control as it is: he wants to go on with something else. */
export function isKnownUnsent(control: ZovNode): boolean {
  return unsent.has(control) && isFailing(control)
}

/**
 * Hands over again what the page shows and the model has not got. The answer tells, when all that waits is done, whether
 * the model has everything since: also what was on its way already.
 */
export function sendAgain(): () => boolean {
  const before = losses
  for (const [control, send] of [...unsent]) {
    const element = isInPage(control) && elementOf(control)
    // What is hidden may be seen again.
    if (element && element.getClientRects().length === 0) continue
    unsent.delete(control)
    unmarkFailing(control)
    if (element) send()
  }
  return () => losses === before
}
