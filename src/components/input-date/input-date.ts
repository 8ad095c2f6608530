import { bindLabel, createField, isUnreadable, nameControl } from '#common-tags'
import {
  agent,
  applyRequiredMarker,
  processZovEvent,
  readDate,
  registerBlur,
  registerFocus,
  registerInputValue,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'
import { createPickerField } from './android-field.ts'
import { changeDate, getKind, toFieldText, toModel } from './date-value.ts'

/** A field for a date, a time of day or both. */
export const inputDate: TypeHandler = {
  createChildrenNodes(node) {
    registerInputValue(node, 'value')
    return false
  },

  create(node) {
    node.setConverter(null)
    const field = createField(node)
    const input = createInput(node)
    if (field.isReadOnly) {
      input.readOnly = true
      input.ariaReadOnly = 'true'
    }
    if (field.isDisable) {
      input.disabled = true
      input.ariaDisabled = 'true'
    }
    field.fieldValue.append(input)
    bindLabel(field, input)
    if (agent.type === 'Android') {
      input.style.display = 'none'
      field.fieldValue.append(createPickerField(node, field))
    }
    applyRequiredMarker(node, field)
    return field.fieldRoot
  },
}

function createInput(node: ZovNode): HTMLInputElement {
  const kind = getKind(node)
  let date = readDate(node.getAttribute('value'))

  const input = document.createElement('input')
  input.id = `${node.getId()}::input`
  input.className = 'zov-inputDate-content'
  input.type = kind === 'datetime' ? 'datetime-local' : kind
  // What the model knows of. What the user has changed since outlasts a rendering.
  input.defaultValue = toFieldText(date, kind)
  nameControl(input, node)

  const former = document.getElementById(input.id) as HTMLInputElement | null
  if (former?.defaultValue === input.defaultValue) input.value = former.value

  registerFocus(input)
  registerBlur(input, () => {
    if (isUnreadable(node, input) || input.value === input.defaultValue) return
    input.defaultValue = input.value
    const before = date
    date = changeDate(before, input.value, kind)
    if (before?.getTime() === date?.getTime()) return
    const [oldValue, newValue] = [toModel(before), toModel(date)]
    processZovEvent(node, 'valueChange', 'value', newValue, new ValueChangeEvent(oldValue, newValue))
  })
  return input
}
