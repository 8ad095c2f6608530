import {
  createBlock,
  getClientState,
  getScrollPosition,
  restoreScrollPosition,
  setClientState,
  type TypeHandler,
} from '#page'

/** The root of every page. Scrolls its direct content, and keeps the scroll position. */
export const view: TypeHandler = {
  create(node) {
    return createBlock('', ...node.renderSubNodes())
  },

  postDisplay(root, node) {
    restoreScrollPosition(root, getClientState(node.getId()) ?? {})
  },

  preDestroy([root], node) {
    setClientState(node.getId(), getScrollPosition(root!))
  },
}
