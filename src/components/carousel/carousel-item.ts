import { elementOf, getTextValue, hasOnlyChanged, type TypeHandler, type ZovNode } from '#page'

/** Raised by the current item when its text may have changed. */
export const TEXT_CHANGE = 'zov-carouselItem-text'

/** What a carousel shows for one row. */
export const carouselItem: TypeHandler = {
  create(node) {
    const root = document.createElement('div')
    describe(root, node)
    root.append(...node.renderSubNodes())
    // A link with an empty `href` would reload the page.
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

/** Updates an item after it was rendered or changed, together with what the carousel shows of it elsewhere. */
function tellCarousel(root: HTMLElement): void {
  const overlay = root.nextElementSibling as HTMLElement
  const isCurrent = root.parentElement!.classList.contains('p_ZOVSelected')
  overlay.title = root.title
  root.inert = !isCurrent
  if (isCurrent) root.dispatchEvent(new Event(TEXT_CHANGE, { bubbles: true }))
}
