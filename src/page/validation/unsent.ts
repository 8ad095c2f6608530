import type { ZovNode } from '../node/zov-node.ts'

/** What a control shows and the model has not got: a text that cannot be read, or a value whose writing has failed. */
interface Unsent {
  /** Whether that is still so. Tells the user again what is wrong, unless `send` does. */
  check(): boolean
  /** Tries again to hand it over, where that may help. */
  send?(): void
}

const entries = new WeakMap<ZovNode, Unsent>()

/** Keeps commands that judge the control from acting until the model has what it shows. */
export function noteUnsent(control: ZovNode, unsent: Unsent): void {
  entries.set(control, unsent)
}

export function sendAgain(control: ZovNode): void {
  entries.get(control)?.send?.()
}

export function isUnsent(control: ZovNode): boolean {
  return entries.get(control)?.check() ?? false
}
