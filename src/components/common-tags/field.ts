import { addCSSClassName, createBlock, getTextValue, isValueTrue, type ZovNode } from '#page'

/** The frame of a labelled form control: the root has the label cell first, then the value cell. */
export interface Field {
  fieldRoot: HTMLElement
  fieldLabel: HTMLElement
  /** Left empty for the control to fill. */
  fieldValue: HTMLElement
  isReadOnly: boolean
  isDisable: boolean
}

export function createField(node: ZovNode): Field {
  const fieldLabel = createBlock('field-label')
  const fieldValue = createBlock('field-value')
  const fieldRoot = createBlock('field', fieldLabel, fieldValue)
  if (isValueTrue(node.getAttribute('simple'))) addCSSClassName(fieldRoot, 'zov-simple')
  else {
    const label = document.createElement('label')
    label.id = getLabelId(node)
    label.textContent = getTextValue(node.getAttribute('label'))
    fieldLabel.append(label)
  }
  return {
    fieldRoot,
    fieldLabel,
    fieldValue,
    isReadOnly: isValueTrue(node.getAttribute('readOnly')),
    isDisable: isValueTrue(node.getAttribute('disabled')),
  }
}

/** Names a control after its field's label, for assistive technology. A simple field says its label there alone. */
export function nameControl(control: Element, node: ZovNode): void {
  control.setAttribute('aria-labelledby', getLabelId(node))
  if (isValueTrue(node.getAttribute('simple'))) control.ariaLabel = getTextValue(node.getAttribute('label'))
}

/** Tells assistive technology what the control is called and what it expects. */
export function describeControl(control: HTMLElement, node: ZovNode, field: Field): void {
  nameControl(control, node)
  if (isValueTrue(node.getAttribute('required'))) control.ariaRequired = 'true'
  if (field.isReadOnly) control.ariaReadOnly = 'true'
  if (field.isDisable) control.ariaDisabled = 'true'
}

/** Shows a new label in place. False where the control has another name, for want of the old label or the new one. */
export function showLabel(node: ZovNode): boolean {
  const label = document.getElementById(getLabelId(node))
  const text = getTextValue(node.getAttribute('label'))
  if (!label?.textContent || !text) return false
  label.textContent = text
  return true
}

/** Has a tap on the label lead into the input. */
export function bindLabel({ fieldLabel }: Field, input: HTMLElement): void {
  fieldLabel.querySelector('label')?.setAttribute('for', input.id)
}

export function getLabelId(node: ZovNode): string {
  return `${node.getId()}::lbl`
}
