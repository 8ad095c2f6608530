import type { ZovNode } from '../node/zov-node.ts'

/** The commands that are being validated. */
export const running = new Set<ZovNode>()

export function isValidating(): boolean {
  return running.size > 0
}
