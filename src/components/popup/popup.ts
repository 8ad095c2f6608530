import { createBlock, isInPage, type TypeHandler, ZovNodeChangeResult } from '#page'
import { closePopup, isOpen, openPopup } from './open-popups.ts'

/**
 * Content that a behaviour opens above the page. In the place of the tag there is only an empty holder. The children
 * are created when the popup opens for the first time.
 */
export const popup: TypeHandler = {
  createChildrenNodes(node) {
    if (node.getAttribute('_renderPopup')) node.createStampedChildren(null)
    return true
  },

  updateChildren(node) {
    const isFirstTime = node.getAttribute('_renderPopup') && node.getChildren().length === 0
    if (isFirstTime) node.createStampedChildren(null)
    return ZovNodeChangeResult.REFRESH
  },

  create(node, id) {
    if (isOpen(node)) {
      if (node.getAttribute('_renderPopup')) openPopup(node)
      else closePopup(id)
    }
    return createBlock('popup-holder')
  },

  refresh(node, changes) {
    const isShown = changes.hasChanged('_renderPopup') && !isOpen(node)
    if (isShown) openPopup(node)
    return isShown
  },

  /** Closes the popup if its holder is removed for good, but not if something around the holder is re-rendered. */
  destroy(_holder, node) {
    if (!node.isRendered() || !isInPage(node)) closePopup(node.getId())
  },
}
