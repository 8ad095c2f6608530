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
 * A text field. The text is sent to the model when the user leaves the field. The node's `_dirty` is true if the user
 * has edited the text since then, or "unsent" if sending it has failed. `_oldValue` is the text before the edit.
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
      // In the generic web view of Android, a focused field loses its caret when its text is set.
      if (agent.subtype === 'Generic' && input === document.activeElement) return false
      if (input) limitLength(node, input)
      // The text that the user is typing takes precedence over a new value from the model.
      if (!node.getAttribute('_dirty')) inputText._setValue(node, input)
    }
    return !changes.hasChanged('label') || showLabel(node)
  },

  /** Shows the node's value. */
  _setValue(node: ZovNode, input: TextInput | null): void {
    if (!input) return
    node.setAttributeResolvedValue('_dirty', false)
    node.setAttributeResolvedValue('_isGrouped', false)
    const text = getShownText(node, input)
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
  const isGrouped = node.getAttribute('_isGrouped')

  const input = createElement(node)
  input.id = `${node.getId()}__inputElement`
  input.name = getTextValue(node.getAttribute('name'))
  input.placeholder = getTextValue(node.getAttribute('hintText'))
  limitLength(node, input)
  if (input.type === 'number') refuseLongNumbers(input)
  inputText._setValue(node, input)
  // If the browser cannot parse a text, it reports an empty value, so there is nothing to copy.
  if (dirty && !former.validity.badInput) {
    input.value = former.value
    node.setAttributeResolvedValue('_dirty', dirty)
    node.setAttributeResolvedValue('_isGrouped', isGrouped)
  }

  watchSeparators(node, input)
  // Leaving the field fires both `change` and `blur`, but an error is to be shown only once.
  let isReported = false
  $(input).on({
    beforeinput: () => limitLength(node, input),
    input() {
      node.setAttributeResolvedValue('_dirty', node.getAttribute('_dirty') || true)
      isReported = false
    },
    // When the browser autofills a field, its text changes without the field ever having had the focus.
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
  input.type = 'text' // sets the attribute as well, which style sheets select by
  const rows = readInteger(node.getAttribute('rows'), 1)
  const type = node.getAttribute('inputType')
  if (isValueTrue(node.getAttribute('secret'))) input.type = 'password'
  else if (rows > 1) {
    const area = document.createElement('textarea')
    area.setAttribute('rows', node.getAttribute('rows'))
    area.ariaMultiLine = 'true'
    return area
  } else if (type === 'number' && node.getConverter()) {
    // Number inputs cannot show numbers in the format of the user's country.
    input.inputMode = 'decimal'
  } else if (TYPES.includes(type)) input.type = type
  return input
}

/** Group separators do not count, since the field itself adds them. */
function limitLength(node: ZovNode, input: TextInput): void {
  const maximum = Number(node.getAttribute('maximumLength'))
  if (maximum > 0) input.maxLength = maximum + countSeparators(node, input.value)
  else input.removeAttribute('maxlength')
}

/** Enforces the maximum length of a number input. Browsers apply it only to texts. */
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

/**
 * Notes in the node's `_isGrouped` whether the user has entered group separators. Those that the field itself has
 * written are misplaced once a digit was added or removed, but those of the user may be meant as decimal separators.
 */
function watchSeparators(node: ZovNode, input: TextInput): void {
  // Only separators next to a digit count.
  const count = (part: string) => countSeparators(node, `0${part}0`)
  // How much of the text the next edit keeps on both sides: nothing if the browser fills in a whole text unannounced.
  let [head, tail] = [0, 0]
  let replaced = ''
  input.addEventListener('beforeinput', event => {
    const { value, selectionStart, selectionEnd } = input
    head = selectionStart ?? 0
    tail = value.length - (selectionEnd ?? 0)
    // An on-screen keyboard replaces the whole word around the caret with each letter.
    replaced = (event as InputEvent).isComposing ? value.slice(head, value.length - tail) : ''
  })
  input.addEventListener('input', () => {
    const entered = input.value.slice(head, Math.max(head, input.value.length - tail))
    if (count(entered) > count(replaced)) node.setAttributeResolvedValue('_isGrouped', true)
    head = tail = 0
    replaced = ''
  })
}

function countSeparators(node: ZovNode, text: string): number {
  return text.length - ungroup(node, text).length
}

function ungroup(node: ZovNode, text: string): string {
  return node.getConverter()?.ungroup?.(text) ?? text
}

/** Sends the edited text to the model. If that fails, the text is sent again later. */
function report(node: ZovNode, input: TextInput): void {
  const dirty = node.getAttribute('_dirty')
  if (!dirty) return
  // The input may have been replaced by then.
  const sendAgain = () => report(node, findInput(node) ?? input)
  if (isUnreadable(node, input)) {
    noteUnsent(node, sendAgain)
    return
  }
  const clean = (text: string) => (node.getAttribute('_isGrouped') ? text : ungroup(node, text))
  const before = node.getAttribute('_oldValue')
  const text = clean(input.value)
  const isSame = text === clean(before)
  // The model's value may be more precise than the text: a number may have more digits, and a date a time.
  if (isSame && dirty !== 'unsent') {
    inputText._setValue(node, input)
    return
  }
  const event = isSame ? null : new ValueChangeEvent(before, text)
  node.setAttributeResolvedValue('_dirty', false)
  sendValue(node, text, event).done(isStored => {
    if (isOnItsWay(node)) return
    if (!isStored) {
      node.setAttributeResolvedValue('_dirty', 'unsent')
      noteUnsent(node, sendAgain)
    }
    // The converter may format the stored value differently. If the user is already typing again, their text stays, and
    // only the text to compare it with is updated.
    else if (node.getAttribute('_dirty'))
      node.setAttributeResolvedValue('_oldValue', getShownText(node, input))
    else if (input.isConnected) inputText._setValue(node, input)
  })
}

/** Returns the node's value with the line breaks that an input uses. Other systems may use different ones. */
function getShownText(node: ZovNode, input?: TextInput): string {
  const text = getTextValue(getValue(node)).replace(/\r\n?/g, '\n')
  // Browsers leave out the line breaks in a field of one line, which would join the words of a plain text.
  return input?.type === 'text' ? text.split('\n').filter(Boolean).join(' ') : text
}
