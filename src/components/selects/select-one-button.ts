import { registerChoice } from '#common-tags'
import type { TypeHandler } from '#page'
import { createOneOfList, refreshOneOfList } from './one-of-list.ts'

/** A strip of buttons, one of which is selected. */
export const selectOneButton: TypeHandler = {
  createChildrenNodes: registerChoice,

  create(node) {
    const root = createOneOfList(node, {
      role: 'listbox',
      itemRole: 'option',
      fill: (element, label) => (element.textContent = label),
    })
    if (node.getAttribute('layout') === 'vertical') root.classList.add('vertical')
    else shareRow(root.querySelectorAll<HTMLElement>('.zov-selectItem'))
    return root
  },

  refresh: refreshOneOfList,
}

/** Divides the row among the buttons, except for the space that the lines between them need. */
function shareRow(buttons: NodeListOf<HTMLElement>): void {
  for (const button of buttons) button.style.width = `${99 / buttons.length}%`
}
