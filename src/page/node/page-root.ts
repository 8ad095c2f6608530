import type { Deferred } from '#base'
import type { ZovNode } from './zov-node.ts'

/** The page that is on screen or takes its place. */
export const page = {
  root: null as ZovNode | null,
  /** Set while the values of its nodes are still to come: the nodes follow the model already, but nothing is drawn. */
  build: null as Deferred<[ZovNode]> | null,
}

/** The root node of the page on screen, or of the one that takes its place; null before the first. */
export function getPageRootNode(): ZovNode | null {
  return page.root
}
