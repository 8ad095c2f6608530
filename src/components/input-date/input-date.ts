import {
  bindLabel,
  createField,
  describeControl,
  getSharedValue,
  getValue,
  isOnItsWay,
  isUnreadable,
  refreshBy,
  registerChoice,
  sendValue,
} from '#common-tags'
import { readDate } from '#el'
import {
  agent,
  applyRequiredMarker,
  nodeAround,
  noteUnsent,
  registerBlur,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'
import { createPickerField } from './android-field.ts'
import { changeDate, getKind, toFieldText, toModel } from './date-value.ts'

/** A field for a date, a time of day or both. */
export const inputDate: TypeHandler = {
  createChildrenNodes: registerChoice,
  // The picker's field has the label in its own name.
  refresh: agent.type === 'Android' ? undefined : refreshBy('input'),

  create(node) {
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
  const former = findInput(node)
  const input = document.createElement('input')
  input.id = `${node.getId()}::input`
  input.className = 'zov-inputDate-content'
  input.type = kind === 'datetime' ? 'datetime-local' : kind
  // What the model knows of. What the user has changed since outlasts a rendering.
  input.defaultValue = toFieldText(readDate(getValue(node)), kind)

  const isUnsent = former?.defaultValue === input.defaultValue && nodeAround(former) === node
  // A date that is not complete says that it is empty.
  if (isUnsent && !former.validity.badInput) input.value = former.value

  registerBlur(input, () => report(node, input))
  return input
}

function findInput(node: ZovNode): HTMLInputElement | null {
  return document.getElementById(`${node.getId()}::input`) as HTMLInputElement | null
}

/** Tells the model what the user has made of the date. One that the model has not got is sent again. */
function report(node: ZovNode, input: HTMLInputElement): void {
  const { value, defaultValue } = input
  // By then the field may have another element.
  const find = () => findInput(node) ?? input
  const sendAgain = () => report(node, find())
  if (isUnreadable(node, input)) {
    noteUnsent(node, sendAgain)
    return
  }
  if (value === defaultValue) return
  input.defaultValue = value
  const kind = getKind(node)
  const former = getSharedValue(node)
  const before = readDate(former)
  const date = changeDate(before, value, kind)
  if (before?.getTime() === date?.getTime()) return
  const [oldValue, newValue] = [toModel(before, former, kind), toModel(date, former, kind)]
  sendValue(node, newValue, new ValueChangeEvent(oldValue, newValue)).done(isStored => {
    if (isStored || isOnItsWay(node)) return
    find().defaultValue = defaultValue
    noteUnsent(node, sendAgain)
  })
}
