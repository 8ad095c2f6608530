import $ from 'jquery'
import {
  agent,
  applyRequiredMarker,
  createBlock,
  getTextValue,
  hasOnlyChanged,
  isValueTrue,
  nodeAround,
  noteUnsent,
  readInteger,
  registerBlur,
  registerFocus,
  SECRET,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'
import { bindLabel, createField, describeControl, showLabel } from './field.ts'
import { getValue, isOnItsWay, registerValue, sendValue } from './field-value.ts'
import { isUnreadable } from './unreadable.ts'

type TextInput = HTMLInputElement | HTMLTextAreaElement

const TYPES = ['number', 'email', 'url', 'tel']

/**
 * A field for a text, which reaches the model when the user leaves the field. The node's `_dirty` says whether the
 * user has edited the text since then, or that it is "unsent" as its way to the model has failed; `_oldValue` what it was
 * before.
 */
export const inputText = {
  createChildrenNodes: registerValue,

  create(node, id) {
    const field = createField(node)
    field.fieldLabel.id = `${id}__fieldLabel`
    const control = field.isReadOnly ? createReadOnlyText(node) : createInput(node)
    if (control.id) bindLabel(field, control)
    control.role = 'textbox'
    describeControl(control, node, field)
    if (field.isDisable) control.setAttribute('disabled', 'true')
    field.fieldValue.append(createBlock('wrap', control))
    applyRequiredMarker(node, field)
    return field.fieldRoot
  },

  refresh(node, changes) {
    if (isValueTrue(node.getAttribute('readOnly'))) return false
    if (!hasOnlyChanged(changes, 'maximumLength', 'value', 'label')) return false
    const input = findInput(node)
    if (changes.hasChanged('value') || changes.hasChanged('maximumLength')) {
      // The generic web view of Android loses the caret of a focused field whose text is set.
      if (agent.subtype === 'Generic' && input === document.activeElement) return false
      if (input) limitLength(node, input)
      // What the user is typing goes over a value that the model has got meanwhile.
      if (!node.getAttribute('_dirty')) inputText._setValue(node, input)
    }
    return !changes.hasChanged('label') || showLabel(node)
  },

  /** Shows the node's value. */
  _setValue(node: ZovNode, input: TextInput | null): void {
    if (!input) return
    node.setAttributeResolvedValue('_dirty', false)
    node.setAttributeResolvedValue('_isGrouped', false)
    const text = getShownText(node)
    // Setting the text moves the caret.
    if (input.value !== text) input.value = text
    inputText._setOldValue(node, input)
  },

  _setOldValue(node: ZovNode, input = findInput(node)): void {
    if (input) node.setAttributeResolvedValue('_oldValue', input.value)
  },

  _setLabel: showLabel,
} satisfies TypeHandler & Record<string, unknown>

function findInput(node: ZovNode): TextInput | null {
  return document.getElementById(`${node.getId()}__inputElement`) as TextInput | null
}

function createReadOnlyText(node: ZovNode): HTMLElement {
  const isSecret = isValueTrue(node.getAttribute('secret')) && getShownText(node)
  return createBlock('readOnlyLabel', isSecret ? SECRET : getShownText(node))
}

function createInput(node: ZovNode): TextInput {
  const former = findInput(node)
  const dirty = former && nodeAround(former) === node && node.getAttribute('_dirty')

  const input = createElement(node)
  input.id = `${node.getId()}__inputElement`
  input.name = getTextValue(node.getAttribute('name'))
  input.placeholder = getTextValue(node.getAttribute('hintText'))
  limitLength(node, input)
  if (input.type === 'number') refuseLongNumbers(input)
  inputText._setValue(node, input)
  // What the browser cannot read it keeps to itself, and says that the field is empty.
  if (dirty && !former.validity.badInput) {
    input.value = former.value
    node.setAttributeResolvedValue('_dirty', dirty)
  }

  // Who leaves the field raises both events, and is told once what is wrong.
  let isReported = false
  $(input).on({
    input({ originalEvent }) {
      node.setAttributeResolvedValue('_dirty', node.getAttribute('_dirty') || true)
      if (bringsSeparators(node, originalEvent as InputEvent)) {
        node.setAttributeResolvedValue('_isGrouped', true)
      }
      isReported = false
    },
    // A text that the browser fills in for the user changes without a focus to lose.
    change() {
      isReported = true
      report(node, input)
    },
  })
  registerBlur(input, () => {
    if (!isReported) report(node, input)
  })
  registerFocus(input, () => {
    isReported = false
    if (!node.getAttribute('_dirty')) inputText._setOldValue(node, input)
  })
  return input
}

function createElement(node: ZovNode): TextInput {
  const input = document.createElement('input')
  input.type = 'text' // also as an attribute, which style sheets select by
  const rows = readInteger(node.getAttribute('rows'), 1)
  const type = node.getAttribute('inputType')
  if (isValueTrue(node.getAttribute('secret'))) input.type = 'password'
  else if (rows > 1) {
    const area = document.createElement('textarea')
    area.setAttribute('rows', node.getAttribute('rows'))
    area.ariaMultiLine = 'true'
    return area
  } else if (type === 'number' && node.getConverter()) {
    // Browsers show no number that is written as the user's country does.
    input.inputMode = 'decimal'
  } else if (TYPES.includes(type)) input.type = type
  return input
}

function limitLength(node: ZovNode, input: TextInput): void {
  const maximum = Number(node.getAttribute('maximumLength'))
  if (maximum > 0) input.maxLength = maximum
  else input.removeAttribute('maxlength')
}

/** Browsers apply the limit to texts alone. */
function refuseLongNumbers(input: TextInput): void {
  let before = ''
  input.addEventListener('beforeinput', () => {
    before = input.value
  })
  input.addEventListener('input', () => {
    const { length } = input.value
    if (input.maxLength >= 0 && length > input.maxLength && length > before.length) input.value = before
  })
}

/** Whether the user groups digits himself: in a text that comes as a whole, or by a separator that he types. */
function bringsSeparators(node: ZovNode, { inputType, data }: InputEvent): boolean {
  const typed = `0${data ?? ''}0`
  return !inputType || ungroup(node, typed) !== typed
}

function ungroup(node: ZovNode, text: string): string {
  return node.getConverter()?.ungroup?.(text) ?? text
}

/** Tells the model what the user has made of the text. One that the model has not got is sent again. */
function report(node: ZovNode, input: TextInput): void {
  const dirty = node.getAttribute('_dirty')
  if (!dirty) return
  // By then the field may have another element.
  const sendAgain = () => report(node, findInput(node) ?? input)
  if (isUnreadable(node, input)) {
    noteUnsent(node, sendAgain)
    return
  }
  const isGrouped = node.getAttribute('_isGrouped')
  // The separators that the field itself has written mean nothing once a digit has come or gone.
  const [before, text] = [node.getAttribute('_oldValue'), input.value].map(written =>
    isGrouped ? written : ungroup(node, written),
  )
  // The model knows more than the text says: the digits that a number is shown without, or the time of a day.
  if (text === before && dirty !== 'unsent') {
    inputText._setValue(node, input)
    return
  }
  const event = text === before ? null : new ValueChangeEvent(before, text)
  node.setAttributeResolvedValue('_dirty', false)
  sendValue(node, text, event).done(isStored => {
    if (isOnItsWay(node)) return
    if (!isStored) {
      node.setAttributeResolvedValue('_dirty', 'unsent')
      noteUnsent(node, sendAgain)
    }
    // The converter may write the same value in other words. Who types on has begun with the old ones.
    else if (node.getAttribute('_dirty')) node.setAttributeResolvedValue('_oldValue', getShownText(node))
    else if (input.isConnected) inputText._setValue(node, input)
  })
}

/** The node's value as an input has it: other systems end their lines differently. */
function getShownText(node: ZovNode): string {
  return getTextValue(getValue(node)).replace(/\r\n?/g, '\n')
}
