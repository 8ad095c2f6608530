import $ from 'jquery'
import { acceptsInput, type Field, getValue, refreshBy, reportChange } from '#common-tags'
import { isValueTrue, type TypeHandler, type ZovNode } from '#page'

/** Makes a field show whether it is on. A tap on `target`, the check box or an element around it, toggles the value. */
export function addToggle(node: ZovNode, field: Field, checkbox: HTMLElement, target = checkbox): void {
  show(checkbox, node)
  if (field.isReadOnly || field.isDisable) return
  $(target).tap(() => {
    if (!acceptsInput(node)) return
    const isOn = !isValueTrue(getValue(node))
    reportChange(node, !isOn, isOn)
    show(checkbox, node)
  })
}

export const refreshToggle: TypeHandler['refresh'] = refreshBy('[role=checkbox]', show)

function show(checkbox: HTMLElement, node: ZovNode): void {
  const isOn = isValueTrue(getValue(node))
  const root = checkbox.closest('.field')!
  root.classList.toggle('on', isOn)
  root.classList.toggle('off', !isOn)
  checkbox.ariaChecked = String(isOn)
}
