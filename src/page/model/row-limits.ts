import type { ZovNode } from '../node/zov-node.ts'
import { readInteger } from '../utilities/values.ts'

const DEFAULT_PAGE_SIZE = 25

/** Returns how many rows a component fetches at a time: all, unless the page document specifies a number. */
export function readPageSize(node: ZovNode): number {
  const size = readInteger(node.getAttribute('fetchSize'), -1)
  return size >= 0 ? size || DEFAULT_PAGE_SIZE : Number.POSITIVE_INFINITY
}

/** Returns how many rows a component shows at first. */
export function readLimit(node: ZovNode, pageSize = readPageSize(node)): number {
  return readInteger(node.getAttribute('maxRows'), pageSize)
}
