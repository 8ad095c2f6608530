import { createField, registerChoice } from '#common-tags'
import { applyRequiredMarker, createBlock, getTextValue, isValueTrue, type TypeHandler } from '#page'
import { createTickBox } from './checkbox.ts'
import { addToggle, refreshToggle } from './toggle.ts'

/** A check box, with a text beside it. */
export const selectBooleanCheckbox: TypeHandler = {
  createChildrenNodes: registerChoice,

  create(node, id) {
    const field = createField(node)
    const box = createTickBox(`${id}::box`, node, field)
    field.fieldValue.append(box)

    const text = getTextValue(node.getAttribute('text'))
    if (text) {
      const shownText = createBlock('checkbox-text', text)
      shownText.id = `${id}::txt`
      field.fieldValue.append(shownText)
      const hasLabel = getTextValue(node.getAttribute('label')) && !isValueTrue(node.getAttribute('simple'))
      box.setAttribute(hasLabel ? 'aria-describedby' : 'aria-labelledby', shownText.id)
    }
    addToggle(node, field, box)
    applyRequiredMarker(node, field)
    return field.fieldRoot
  },

  refresh: refreshToggle,
}
