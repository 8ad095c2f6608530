import { describeControl, type Field } from '#common-tags'
import { createBlock, createElement, type ZovNode } from '#page'

/**
 * Creates a check box. It is a native button, so that it can have the focus, and pressing it by key raises a click like
 * a tap. The id lets it keep the focus when the control is re-rendered.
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

/** Creates a check box with a visible tick. */
export function createTickBox(id: string, node: ZovNode, field: Field): HTMLButtonElement {
  const box = createCheckbox('checkbox', id, node, field)
  box.append(createBlock('img-check'))
  return box
}
