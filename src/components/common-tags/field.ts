import { addCSSClassName, createBlock, getTextValue, isValueTrue, type ZovNode } from '#page'

/** The frame of a labelled form control. The root contains the label cell, then the value cell. */
export interface Field {
  fieldRoot: HTMLElement
  fieldLabel: HTMLElement
  /** Empty until the control is added. */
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

/** Gives a control its field's label as its accessible name. A simple field has no visible label, only this name. */
export function nameControl(control: Element, node: ZovNode): void {
  control.setAttribute('aria-labelledby', getLabelId(node))
  if (isValueTrue(node.getAttribute('simple'))) control.ariaLabel = getTextValue(node.getAttribute('label'))
}

/** Sets the ARIA attributes of a control: its name, and whether it is required, read-only or disabled. */
export function describeControl(control: HTMLElement, node: ZovNode, field: Field): void {
  nameControl(control, node)
  if (isValueTrue(node.getAttribute('required'))) control.ariaRequired = 'true'
  if (field.isReadOnly) control.ariaReadOnly = 'true'
  if (field.isDisable) control.ariaDisabled = 'true'
}

/** Updates the label in place. Returns false if there was or is none, since the control is then named differently. */
export function showLabel(node: ZovNode): boolean {
  const label = document.getElementById(getLabelId(node))
  const text = getTextValue(node.getAttribute('label'))
  if (!label?.textContent || !text) return false
  label.textContent = text
  return true
}

/** Makes a tap on the label focus the input. */
export function bindLabel({ fieldLabel }: Field, input: HTMLElement): void {
  fieldLabel.querySelector('label')?.setAttribute('for', input.id)
}

export function getLabelId(node: ZovNode): string {
  return `${node.getId()}::lbl`
}
