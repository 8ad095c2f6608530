import type { Field } from '#common-tags'
import { createBlock, type ZovNode } from '#page'
import { describeControl } from './control.ts'

/** A real button, so that it has the focus and the keys, and a press by key is heard around it as a finger's is. */
export function createCheckbox(className: string, node: ZovNode, field: Field): HTMLButtonElement {
  const checkbox = document.createElement('button')
  checkbox.type = 'button'
  checkbox.className = className
  checkbox.role = 'checkbox'
  checkbox.disabled = field.isDisable
  describeControl(checkbox, node, field)
  return checkbox
}

/** A box with its tick, and a text beside it. */
export function createTickBox(node: ZovNode, field: Field): HTMLButtonElement {
  const box = createCheckbox('checkbox', node, field)
  box.append(createBlock('img-check'))
  return box
}
