import type { ZovNode } from '../node/zov-node.ts'

/** The root node of the page on screen, or of the one that takes its place; null before the first. */
export function getPageRootNode(): ZovNode | null {
  throw new Error('not built yet')
}
