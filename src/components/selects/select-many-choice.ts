import { createField, registerChoice } from '#common-tags'
import { agent, applyRequiredMarker, type TypeHandler } from '#page'
import { createManyChoiceList, refreshManyChoiceList } from './many-choice-list.ts'
import { createManyChoicePicker, refreshManyChoicePicker } from './many-choice-picker.ts'

const isAndroid = agent.type === 'Android'

/** A multiple choice from a long list: the platform's own list or, on Android, where that is hard to use, a picker. */
export const selectManyChoice: TypeHandler = {
  createChildrenNodes: registerChoice,

  create(node) {
    const field = createField(node)
    applyRequiredMarker(node, field)
    if (isAndroid) createManyChoicePicker(node, field)
    else createManyChoiceList(node, field)
    return field.fieldRoot
  },

  drawsChildren: !isAndroid,

  refresh: isAndroid ? refreshManyChoicePicker : refreshManyChoiceList,
}
