import { getLocalValue } from '#el'
import {
  acceptEvent,
  elementOf,
  getObjectValue,
  hasOnlyChanged,
  isValueTrue,
  markNodeForUpdate,
  processZovEvent,
  registerInputValue,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'
import { showLabel } from './field.ts'

/** The `createChildrenNodes` of all fields: registers `value` as what the user changes and what is validated. */
export function registerValue(node: ZovNode): false {
  registerInputValue(node, 'value')
  return false
}

/** Like {@link registerValue}, for a field whose value is not a text: a converter in the page document is ignored. */
export function registerChoice(node: ZovNode): false {
  node.setConverter(null)
  return registerValue(node)
}

/** Whether the user can change a field now. The model may have locked it since they pressed it. */
export function acceptsInput(node: ZovNode): boolean {
  const isLocked = ['disabled', 'readOnly'].some(name => isValueTrue(node.getAttribute(name)))
  return acceptEvent() && !isLocked
}

/** What the user last chose, by node, until the model has responded. */
const reports = new Map<ZovNode, { value: unknown }>()

/**
 * Sends the user's choice to the model and to the listeners. If the model rejects it, the control shows the model's
 * value again.
 */
export function reportChange(node: ZovNode, oldValue: unknown, newValue: unknown): void {
  sendValue(node, newValue, new ValueChangeEvent(oldValue, newValue)).done(isStored => {
    if (!isStored) markNodeForUpdate(node, { value: true })
  })
}

/** Writes a value to the model, and resolves with whether it was stored. Listeners are notified with the event. */
export function sendValue(
  node: ZovNode,
  value: unknown,
  event: ValueChangeEvent | null,
): ReturnType<typeof processZovEvent> {
  const report = { value }
  reports.delete(node)
  reports.set(node, report)
  return processZovEvent(node, 'valueChange', 'value', value, event, 'whenLate').always((...[isStored]) => {
    if (reports.get(node) !== report) return
    reports.delete(node)
    // The model may have stored something else. When it reported that, the control still showed the user's value.
    if (isStored) markNodeForUpdate(node, { value: true })
  })
}

/** Whether a value is being sent to the model. If so, the result of an earlier one no longer matters. */
export function isOnItsWay(node: ZovNode): boolean {
  return reports.has(node)
}

/** Returns the value as the user sees it: their latest choice, even if the model has not responded to it yet. */
export function getValue(node: ZovNode): unknown {
  const report = reports.get(node)
  return report ? report.value : node.getAttribute('value')
}

/**
 * Returns the current value for a field that changes only part of it. Another field may have just changed the rest,
 * which the node does not reflect yet.
 */
export function getSharedValue(node: ZovNode): unknown {
  const expression = node.getModifyableEl('value')
  if (!expression || node.isRefused('value')) return getValue(node)
  const sent = [...reports].findLast(([other]) => other.getModifyableEl('value') === expression)
  const value = sent ? sent[1].value : getLocalValue(expression)
  return value === undefined ? getValue(node) : getObjectValue(value)
}

/**
 * Creates the `refresh` of a field. If only the label or the value has changed, the existing elements are updated, so
 * that the control keeps the focus and what the user is doing with it. Without `show` this applies to the label only.
 */
export function refreshBy(
  selector: string,
  show?: (control: HTMLElement, node: ZovNode) => void,
): NonNullable<TypeHandler['refresh']> {
  return (node, changes) => {
    if (!hasOnlyChanged(changes, 'label', ...(show ? ['value'] : []))) return false
    const control = elementOf(node)!.querySelector<HTMLElement>(selector)
    if (!control || (changes.hasChanged('label') && !showLabel(node))) return false
    if (changes.hasChanged('value')) show!(control, node)
    return true
  }
}
