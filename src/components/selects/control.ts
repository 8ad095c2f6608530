import { type Field, nameControl } from '#common-tags'
import { isValueTrue, type ZovNode } from '#page'

/** Tells assistive technology what the control is called and what it expects. */
export function describeControl(control: HTMLElement, node: ZovNode, field: Field): void {
  nameControl(control, node)
  if (isValueTrue(node.getAttribute('required'))) control.ariaRequired = 'true'
  if (field.isReadOnly) control.ariaReadOnly = 'true'
  if (field.isDisable) control.ariaDisabled = 'true'
}
