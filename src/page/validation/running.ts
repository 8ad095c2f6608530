import type { ZovNode } from '../node/zov-node.ts'

/** The commands that are being validated. */
export const running = new Set<ZovNode>()

export function isValidating(): boolean {
  return running.size > 0
}

/** A value that the Java layer refuses during a validation: this may show it in its own way. */
interface Refusal {
  /** The expression that was written. */
  request: unknown
  exception: unknown
}

export const refusals: Refusal[] = []
