import {
  bindLabel,
  createField,
  describeControl,
  getValue,
  isUnreadable,
  refreshBy,
  registerValue,
  reportChange,
} from '#common-tags'
import {
  agent,
  applyRequiredMarker,
  nodeAround,
  readDate,
  registerBlur,
  type TypeHandler,
  type ZovNode,
} from '#page'
import { createPickerField } from './android-field.ts'
import { changeDate, getKind, toFieldText, toModel } from './date-value.ts'

/** A field for a date, a time of day or both. */
export const inputDate: TypeHandler = {
  createChildrenNodes: registerValue,
  // The picker's field has the label in its own name.
  refresh: agent.type === 'Android' ? undefined : refreshBy('input'),

  create(node) {
    node.setConverter(null)
    const field = createField(node)
    const input = createInput(node)
    describeControl(input, node, field)
    input.disabled = field.isDisable
    input.readOnly = field.isReadOnly
    if (field.isReadOnly) input.tabIndex = -1 // it would take the focus once for each part of the date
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
  const value = getValue(node)
  let date = readDate(value)

  const input = document.createElement('input')
  input.id = `${node.getId()}::input`
  input.className = 'zov-inputDate-content'
  input.type = kind === 'datetime' ? 'datetime-local' : kind
  // What the model knows of. What the user has changed since outlasts a rendering.
  input.defaultValue = toFieldText(date, kind)

  const former = document.getElementById(input.id) as HTMLInputElement | null
  const isUnsent = former?.defaultValue === input.defaultValue && nodeAround(former) === node
  // A date that is not complete says that it is empty.
  if (isUnsent && !former.validity.badInput) input.value = former.value

  registerBlur(input, () => {
    if (isUnreadable(node, input) || input.value === input.defaultValue) return
    input.defaultValue = input.value
    const before = date
    date = changeDate(before, input.value, kind)
    if (before?.getTime() === date?.getTime()) return
    reportChange(node, toModel(before, value, kind), toModel(date, value, kind))
  })
  return input
}
