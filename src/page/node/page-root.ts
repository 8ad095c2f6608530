import type { Deferred } from '#base'
import type { ZovNode } from './zov-node.ts'

/** The page on screen, or the one that is about to replace it. */
export const page = {
  root: null as ZovNode | null,
  /** Set while values of its nodes are pending. The nodes already follow the model then, but nothing is drawn. */
  build: null as Deferred<[ZovNode]> | null,
}

/** Returns the root node of the page on screen, or of the one about to replace it; null before the first page. */
export function getPageRootNode(): ZovNode | null {
  return page.root
}
