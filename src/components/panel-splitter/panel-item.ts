import { createBlock, getTextValue, type TypeHandler } from '#page'

/** One of the contents of a splitter. */
export const panelItem: TypeHandler = {
  create(node) {
    const root = createBlock('current', ...node.renderSubNodes())
    root.title = getTextValue(node.getAttribute('shortDesc'))
    return root
  },
}
