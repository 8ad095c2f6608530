import { describeControl, type Field } from '#common-tags'
import { createBlock, createElement, type ZovNode } from '#page'

/**
 * A real button, so that it has the focus and the keys, and a press by key is heard around it as a finger's is. Its id
 * lets it keep the focus when the control is made anew.
 */
export function createCheckbox(
  className: string,
  id: string,
  node: ZovNode,
  field: Field,
): HTMLButtonElement {
  const checkbox = createElement('button', className)
  checkbox.id = id
  checkbox.type = 'button'
  checkbox.role = 'checkbox'
  checkbox.disabled = field.isDisable
  describeControl(checkbox, node, field)
  return checkbox
}

/** A box with its tick, and a text beside it. */
export function createTickBox(id: string, node: ZovNode, field: Field): HTMLButtonElement {
  const box = createCheckbox('checkbox', id, node, field)
  box.append(createBlock('img-check'))
  return box
}
