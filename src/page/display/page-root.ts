import type { ZovNode } from '../node/zov-node.ts'

/** The page that is on screen or takes its place. */
export const page = {
  root: null as ZovNode | null,
  /** Its elements are still to come: its nodes follow the model already, but nothing is drawn. */
  isBeingBuilt: false,
}

/** The root node of the page on screen, or of the one that takes its place; null before the first. */
export function getPageRootNode(): ZovNode | null {
  return page.root
}
