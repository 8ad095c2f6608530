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
  isKnownUnsent,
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
  // On Android the label is also part of the trigger's accessible name, so the field is always re-rendered.
  refresh: agent.type === 'Android' ? undefined : refreshBy('input', showDate),

  create(node) {
    const field = createField(node)
    const input = createInput(node)
    describeControl(input, node, field)
    input.disabled = field.isDisable
    input.readOnly = field.isReadOnly
    if (field.isReadOnly) input.tabIndex = -1 // otherwise each part of the date would be a tab stop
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

/** Shows the node's date, unless the user is entering another one. That takes precedence, as in a text field. */
function showDate(control: HTMLElement, node: ZovNode): void {
  const input = control as HTMLInputElement
  const text = getShownText(node)
  const isKept = keepsEntry(node, input, text)
  input.defaultValue = text
  if (!isKept) input.value = text
}

/** Whether a field goes on showing what the user has entered there when the model has this text for it. */
function keepsEntry(node: ZovNode, input: HTMLInputElement, text: string): boolean {
  const { value, defaultValue, validity } = input
  if (text === defaultValue) return true
  if (input !== document.activeElement) return false
  // The browser does not report what the user adds to an incomplete date, so it may no longer be the one that failed.
  if (validity.badInput) return true
  // An entry that could not be stored must not reach the next record. Its message has given the focus back.
  if (isKnownUnsent(node)) return false
  // An iPhone enters the current time as soon as the user taps an empty field. That is not a choice yet.
  const isNow = Math.abs(Date.now() - Number(changeDate(null, value, getKind(node)))) < 120_000
  return value !== defaultValue && !(defaultValue === '' && isNow)
}

function createInput(node: ZovNode): HTMLInputElement {
  const kind = getKind(node)
  const former = findInput(node)
  const input = document.createElement('input')
  input.id = `${node.getId()}::input`
  input.className = 'zov-inputDate-content'
  input.type = kind === 'datetime' ? 'datetime-local' : kind
  // Without a limit, years can have six digits. The digits of the time that follows would become part of the year.
  if (kind !== 'time') input.max = toFieldText(new Date(9999, 11, 31, 23, 59), kind)
  // The default value is the one that the model has. What the user has entered since then survives a re-render.
  const text = getShownText(node)
  input.defaultValue = text
  const isKept = former?.type === input.type && nodeAround(former) === node && keepsEntry(node, former, text)
  // The browser reports an incomplete date as empty. Until a value is set, it would follow the default value.
  input.value = isKept && !former.validity.badInput ? former.value : text

  registerBlur(input, () => report(node, input))
  return input
}

function getShownText(node: ZovNode): string {
  return toFieldText(readDate(getValue(node)), getKind(node))
}

function findInput(node: ZovNode): HTMLInputElement | null {
  return document.getElementById(`${node.getId()}::input`) as HTMLInputElement | null
}

/** Sends the edited date to the model. If that fails, the date is sent again later. */
function report(node: ZovNode, input: HTMLInputElement): void {
  const { value, defaultValue } = input
  // The input may have been replaced by then.
  const find = () => findInput(node) ?? input
  const sendAgain = () => report(node, find())
  if (isUnreadable(node, input)) {
    noteUnsent(node, sendAgain)
    return
  }
  if (value === defaultValue) return
  const kind = getKind(node)
  const former = getSharedValue(node)
  const before = readDate(former)
  const date = changeDate(before, value, kind)
  // Shows the full year if the user has typed only two digits.
  input.value = toFieldText(date, kind)
  input.defaultValue = input.value
  if (before?.getTime() === date?.getTime()) return
  const [oldValue, newValue] = [toModel(before, former, kind), toModel(date, former, kind)]
  sendValue(node, newValue, new ValueChangeEvent(oldValue, newValue)).done(isStored => {
    if (isStored || isOnItsWay(node)) return
    find().defaultValue = defaultValue
    noteUnsent(node, sendAgain)
  })
}
