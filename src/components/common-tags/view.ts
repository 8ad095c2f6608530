import type { TypeHandler } from '#page'

/** The root of every page. */
export const view: TypeHandler = {
  create(node) {
    const root = document.createElement('div')
    root.append(...node.renderSubNodes())
    return root
  },
}
