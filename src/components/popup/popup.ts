import { createBlock, isInPage, type TypeHandler, ZovNodeChangeResult } from '#page'
import { closePopup, isOpen, openPopup } from './open-popups.ts'

/**
 * Content that lies over the page while a behaviour wants it to. Only an empty holder stands in the popup's place; the
 * children are made when it is shown first.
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

  /** The popup goes with its place, but not when something around that is only made anew. */
  destroy(_holder, node) {
    if (!node.isRendered() || !isInPage(node)) closePopup(node.getId())
  },
}
