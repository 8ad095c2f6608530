import type { TypeHandler } from '#page'
import { createChildrenNodes, createPart } from './control.ts'
import { createOneOfList, refreshOneOfList } from './one-of-list.ts'

/** A list with a check mark at the chosen item. */
export const selectOneRadio: TypeHandler = {
  createChildrenNodes,

  create: node =>
    createOneOfList(node, {
      role: 'radiogroup',
      itemRole: 'radio',
      fill(element, label) {
        const radio = createPart('radio', label)
        radio.append(createPart('checkmark'))
        element.append(radio)
      },
    }),

  refresh: refreshOneOfList,
}
