import {
  createBlock,
  createElement,
  elementOf,
  getClientState,
  getScrollPosition,
  restoreScrollPosition,
  setClientState,
  type TypeHandler,
  type ZovNode,
} from '#page'

/** The frame of a page: a header, a footer, and the scrollable content between them. */
export const panelPage: TypeHandler = {
  create(node) {
    const root = createBlock('')
    const header = createElement('header', 'zov-panelPage-header')
    const title = appendFacet(node, 'header', header, 'div')
    title.role = 'heading'
    title.ariaLevel = '1'
    appendFacet(node, 'primary', header, 'section')
    appendFacet(node, 'secondary', header, 'section')
    if (header.hasChildNodes()) root.append(header)

    root.append(createBlock('zov-panelPage-content zov-scrollable', ...node.renderSubNodes()))

    const footer = createElement('footer', 'zov-panelPage-footer')
    appendFacet(node, 'footer', footer, 'div')
    if (footer.hasChildNodes()) root.append(footer)
    return root
  },

  postDisplay(root, node) {
    const position = getClientState(node.getId())
    if (position) restoreScrollPosition(findContent(root), position)
  },

  refresh(node) {
    storePosition(elementOf(node)!, node)
    return false
  },

  preDestroy([root], node) {
    storePosition(root!, node)
  },
}

/** Adds the content of a facet to a bar, unless it is empty. */
function appendFacet(node: ZovNode, name: string, bar: HTMLElement, tagName: 'div' | 'section'): HTMLElement {
  const facet = createElement(tagName, `zov-panelPage-facet-${name}`, ...node.renderSubNodes(name))
  if (facet.hasChildNodes()) bar.append(facet)
  return facet
}

function storePosition(root: HTMLElement, node: ZovNode): void {
  setClientState(node.getId(), getScrollPosition(findContent(root)))
}

function findContent(root: HTMLElement): Element {
  return root.querySelector(':scope > .zov-panelPage-content')!
}
