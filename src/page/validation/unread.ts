import type { ZovNode } from '../node/zov-node.ts'

const checks = new WeakMap<ZovNode, () => boolean>()

/**
 * Notes a control whose text cannot be read: it stays on screen, and the model as it was. The check answers whether that
 * is still so, and tells the user again what is wrong.
 */
export function noteUnread(control: ZovNode, check: () => boolean): void {
  checks.set(control, check)
}

export function isUnread(control: ZovNode): boolean {
  return checks.get(control)?.() ?? false
}
