import { createField, registerChoice } from '#common-tags'
import { agent, applyRequiredMarker, type TypeHandler } from '#page'
import { createManyChoiceList, refreshManyChoiceList } from './many-choice-list.ts'
import { createManyChoicePicker, refreshManyChoicePicker } from './many-choice-picker.ts'

const isAndroid = agent.type === 'Android'

/** A choice of many from a long list: the platform's own, but a picker where that one is hard to use. */
export const selectManyChoice: TypeHandler = {
  createChildrenNodes: registerChoice,

  create(node) {
    const field = createField(node)
    applyRequiredMarker(node, field)
    if (isAndroid) createManyChoicePicker(node, field)
    else createManyChoiceList(node, field)
    return field.fieldRoot
  },

  refresh: isAndroid ? refreshManyChoicePicker : refreshManyChoiceList,
}
