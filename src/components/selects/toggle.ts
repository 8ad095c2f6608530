import $ from 'jquery'
import type { Field } from '#common-tags'
import { acceptEvent, isValueTrue, type TypeHandler, type ZovNode } from '#page'
import { refreshBy, reportChange } from './control.ts'

/** Has a field show whether it is on, and change when `target`, the check box or what is around it, is tapped. */
export function addToggle(node: ZovNode, field: Field, checkbox: HTMLElement, target = checkbox): void {
  show(checkbox, node)
  if (field.isReadOnly || field.isDisable) return
  $(target).tap(() => {
    if (!acceptEvent()) return
    const isOn = !isValueTrue(node.getAttribute('value'))
    reportChange(node, !isOn, isOn)
    show(checkbox, node)
  })
}

export const refreshToggle: TypeHandler['refresh'] = refreshBy('[role=checkbox]', show)

function show(checkbox: HTMLElement, node: ZovNode): void {
  const isOn = isValueTrue(node.getAttribute('value'))
  const root = checkbox.closest('.field')!
  root.classList.toggle('on', isOn)
  root.classList.toggle('off', !isOn)
  checkbox.ariaChecked = String(isOn)
}
