import { type Field, nameControl } from '#common-tags'
import {
  isValueTrue,
  processZovEvent,
  registerInputValue,
  type TypeHandler,
  ValueChangeEvent,
  type ZovNode,
} from '#page'

/** What all selects do when their nodes are built. */
export function createChildrenNodes(node: ZovNode): false {
  registerInputValue(node, 'value')
  return false
}

/** Has a change of the value alone shown by the elements that are there, so that the control keeps the focus. */
export function refreshBy(
  selector: string,
  show: (control: HTMLElement, node: ZovNode) => void,
): TypeHandler['refresh'] {
  return (node, changes) => {
    if (!changes.hasChanged('value') || changes.getSize() > 1) return false
    const control = document.getElementById(node.getId())!.querySelector<HTMLElement>(selector)
    if (!control) return false
    show(control, node)
    return true
  }
}

export function reportChange(node: ZovNode, oldValue: unknown, newValue: unknown): void {
  node.setAttributeResolvedValue('value', newValue)
  processZovEvent(node, 'valueChange', 'value', newValue, new ValueChangeEvent(oldValue, newValue))
}

/** Tells assistive technology what the control is called and what it expects. */
export function describeControl(control: HTMLElement, node: ZovNode, field: Field): void {
  nameControl(control, node)
  if (isValueTrue(node.getAttribute('required'))) control.ariaRequired = 'true'
  if (field.isReadOnly) control.ariaReadOnly = 'true'
  if (field.isDisable) control.ariaDisabled = 'true'
}
