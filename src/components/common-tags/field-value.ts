import { getLocalValue } from '#el'
import {
  elementOf,
  getObjectValue,
  hasOnlyChanged,
  markNodeForUpdate,
  processZovEvent,
  registerInputValue,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'
import { showLabel } from './field.ts'

/** The `createChildrenNodes` of every field: its "value" is what the user changes and what validation judges. */
export function registerValue(node: ZovNode): false {
  registerInputValue(node, 'value')
  return false
}

/** The same for a field whose value is no text: a converter that the page document gives it has nothing to do. */
export function registerChoice(node: ZovNode): false {
  node.setConverter(null)
  return registerValue(node)
}

/** What the user has chosen last, by node, until the model has it. */
const reports = new Map<ZovNode, { value: unknown }>()

/**
 * Tells the model and the listeners what the user has chosen. The control shows what the model has again when that has
 * not taken it.
 */
export function reportChange(node: ZovNode, oldValue: unknown, newValue: unknown): void {
  sendValue(node, newValue, new ValueChangeEvent(oldValue, newValue)).done(isStored => {
    if (!isStored) markNodeForUpdate(node, { value: true })
  })
}

/** Writes a value to the model, and answers whether that has it now. Listeners hear of it by the event. */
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
    // The model may have kept something else. When it told of that, the control still showed the user's value.
    if (isStored) markNodeForUpdate(node, { value: true })
  })
}

/** Whether a value of the user is on its way to the model. What becomes of an earlier one does not matter then. */
export function isOnItsWay(node: ZovNode): boolean {
  return reports.has(node)
}

/** The value as the user knows it. Who chooses faster than the model answers goes on from his last choice. */
export function getValue(node: ZovNode): unknown {
  const report = reports.get(node)
  return report ? report.value : node.getAttribute('value')
}

/**
 * The value of which a field changes only a part. Another field may just have changed the rest, and the page does not
 * show yet what became of that.
 */
export function getSharedValue(node: ZovNode): unknown {
  const expression = node.getModifyableEl('value')
  if (!expression || node.isRefused('value')) return getValue(node)
  const sent = [...reports].findLast(([other]) => other.getModifyableEl('value') === expression)
  const value = sent ? sent[1].value : getLocalValue(expression)
  return value === undefined ? getValue(node) : getObjectValue(value)
}

/**
 * The `refresh` of a field. A new label or value alone is shown by the elements that are there, so that the control
 * keeps the focus and what the user is doing with it. Without `show` that holds for the label.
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
