import { registerChoice } from '#common-tags'
import type { TypeHandler } from '#page'
import { createBlock } from '#page'
import { createOneOfList, refreshOneOfList } from './one-of-list.ts'

/** A list with a check mark at the chosen item. */
export const selectOneRadio: TypeHandler = {
  createChildrenNodes: registerChoice,

  create: node =>
    createOneOfList(node, {
      role: 'radiogroup',
      itemRole: 'radio',
      fill(element, label) {
        element.append(createBlock('radio', label, createBlock('checkmark')))
      },
    }),

  refresh: refreshOneOfList,
}
