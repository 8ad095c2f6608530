import { isValueTrue } from '../node/value-tests.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { addCSSClassName } from '../utilities/class-names.ts'
import { showMark } from './marks.ts'

/**
 * Registers the attribute that holds a control's value. It is validated, and the user's changes are written to its
 * expression. Call it while the node is being built, when the variables of the expression are defined.
 */
export function registerInputValue(node: ZovNode, attribute: string): void {
  if (!node.getAttribute('__attrToValidate')) node.setAttributeResolvedValue('__attrToValidate', attribute)
  node.storeModifyableEl(attribute)
}

/** Marks a field that must not stay empty, and one that the user has to correct. */
export function applyRequiredMarker(node: ZovNode, field: { fieldRoot: Element }): void {
  if (isValueTrue(node.getAttribute('showRequired')) || isValueTrue(node.getAttribute('required'))) {
    addCSSClassName(field.fieldRoot, 'required')
  }
  showMark(node, field.fieldRoot)
}
