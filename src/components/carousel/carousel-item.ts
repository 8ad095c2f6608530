import { getTextValue, type TypeHandler } from '#page'

/** Raised by an item whose text has changed. */
export const TEXT_CHANGE = 'zov-carouselItem-text'

/** What a carousel shows for one row. */
export const carouselItem: TypeHandler = {
  create(node) {
    const root = document.createElement('div')
    root.title = getTextValue(node.getAttribute('shortDesc'))
    root.setAttribute('data-zovText', getTextValue(node.getAttribute('text')))
    root.append(...node.renderSubNodes())
    // A link without an address would load the page again.
    root.querySelector(':scope > a[href=""]:only-child')?.removeAttribute('href')
    return root
  },

  init(root) {
    // What is at the side takes no focus.
    root.inert = !root.parentElement!.classList.contains('p_ZOVSelected')
  },

  refresh(node, changes) {
    if (!changes.hasChanged('text') || changes.getSize() > 1) return false
    const root = document.getElementById(node.getId())!
    root.setAttribute('data-zovText', getTextValue(node.getAttribute('text')))
    root.dispatchEvent(new Event(TEXT_CHANGE, { bubbles: true }))
    return true
  },
}
