import { elementOf, getTextValue, hasOnlyChanged, type TypeHandler, type ZovNode } from '#page'

/** Raised by the current item when its text may have changed. */
export const TEXT_CHANGE = 'zov-carouselItem-text'

/** What a carousel shows for one row. */
export const carouselItem: TypeHandler = {
  create(node) {
    const root = document.createElement('div')
    describe(root, node)
    root.append(...node.renderSubNodes())
    // A link without an address would load the page again.
    root.querySelector(':scope > a[href=""]:only-child')?.removeAttribute('href')
    return root
  },

  init: tellCarousel,

  refresh(node, changes) {
    if (!hasOnlyChanged(changes, 'text', 'shortDesc')) return false
    const root = elementOf(node)!
    describe(root, node)
    tellCarousel(root)
    return true
  },
}

function describe(root: HTMLElement, node: ZovNode): void {
  root.title = getTextValue(node.getAttribute('shortDesc'))
  root.setAttribute('data-zovText', getTextValue(node.getAttribute('text')))
}

/** Brings an item that is made anew or has changed, and what the carousel shows of it elsewhere, in step. */
function tellCarousel(root: HTMLElement): void {
  const overlay = root.nextElementSibling as HTMLElement
  const isCurrent = root.parentElement!.classList.contains('p_ZOVSelected')
  overlay.title = root.title
  root.inert = !isCurrent
  if (isCurrent) root.dispatchEvent(new Event(TEXT_CHANGE, { bubbles: true }))
}
