import type { ZovNode } from '../node/zov-node.ts'

/** The commands whose groups are being validated. */
export const running = new Set<ZovNode>()

export function isValidating(): boolean {
  return running.size > 0
}

/** A value that the Java layer has refused during a validation, which may show this in its own way. */
interface Refusal {
  /** The expression that was written. */
  request: unknown
  exception: unknown
}

export const refusals: Refusal[] = []
