import { createField, getValue, registerChoice } from '#common-tags'
import {
  applyRequiredMarker,
  createBlock,
  createElement,
  getTextValue,
  isValueTrue,
  type TypeHandler,
  userText,
} from '#page'
import { createCheckbox } from './checkbox.ts'
import { addToggle, refreshToggle } from './toggle.ts'

/** An on/off switch. Its button covers the text of the state that is not current. */
export const selectBooleanSwitch: TypeHandler = {
  createChildrenNodes: registerChoice,

  create(node, id) {
    const field = createField(node)
    const onText = getTextValue(node.getAttribute('onLabel')) || userText('zov_selectBooleanSwitch_LABEL_ON')
    const offText =
      getTextValue(node.getAttribute('offLabel')) || userText('zov_selectBooleanSwitch_LABEL_OFF')
    if (field.isReadOnly) {
      const isOn = isValueTrue(getValue(node))
      field.fieldRoot.classList.add(isOn ? 'on' : 'off')
      field.fieldValue.append(createBlock('readOnlyLabel', isOn ? onText : offText))
    } else {
      const button = createCheckbox('switch-button', `${id}::button`, node, field)
      const control = createBlock(
        'switch',
        createStateLabel('label-on', onText),
        createStateLabel('label-off', offText),
        button,
      )
      control.id = `${id}::switch`
      field.fieldValue.append(control)
      addToggle(node, field, button, control)
    }
    applyRequiredMarker(node, field)
    return field.fieldRoot
  },

  refresh: refreshToggle,
}

function createStateLabel(className: string, text: string): HTMLElement {
  const label = createElement('label', className, text)
  label.ariaHidden = 'true'
  return label
}
