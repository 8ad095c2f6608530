import { getAnsweredValue, getLocalValue } from '#el'
import { findNodeInUse } from '../node/elements.ts'
import { getPageRootNode } from '../node/page-root.ts'
import { isInPage } from '../node/row-context.ts'
import { isValueFalse, isValueTrue } from '../node/value-tests.ts'
import { VisitContext, VisitResult } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'

/**
 * Takes the focus from the field being edited if the model is about to hide or disable it, so that the field reports
 * its value first. Returns true if it did: the field's event comes next, and the page must not change before that.
 */
export function handOverEndangered(): boolean {
  const node = findNodeInUse()
  return node !== undefined && isEndangered(node) && leaveField()
}

/** Takes the focus from a field whose row has gone. The user is told that what they entered there is lost. */
export function leaveLostField(): void {
  const node = findNodeInUse()
  if (node && !isInPage(node)) leaveField()
}

/** Takes the focus from the field being edited. Returns false if a script has focused it again at once. */
function leaveField(): boolean {
  const focused = document.activeElement as HTMLElement
  focused.blur()
  return document.activeElement !== focused
}

/** Whether the model now hides or disables a node that is still in use on the page. */
export function isEndangered(used: ZovNode): boolean {
  const around: ZovNode[] = []
  for (let node: ZovNode | null = used; node; node = node.getParent()) around.push(node)
  let isInDanger = false
  getPageRootNode()?.visit(new VisitContext({ zovNodes: around }), (_context, node) => {
    const parent = node.getParent()
    isInDanger =
      changesTo(node, 'rendered', false) ||
      parent?.getTypeHandler()?.isLeaving?.(parent, node) ||
      (node === used && (changesTo(node, 'disabled', true) || changesTo(node, 'readOnly', true)))
    return isInDanger ? VisitResult.COMPLETE : VisitResult.ACCEPT
  })
  return isInDanger
}

/**
 * Whether the model has disabled or hidden a command since the user pressed it. Mostly, that is because of what they had
 * just entered.
 */
export function isWithdrawn(command: ZovNode): boolean {
  const isDisabled = isValueTrue(command.getAttribute('disabled'))
  return isDisabled || isValueFalse(command.getAttribute('rendered')) || isEndangered(command)
}

/** Whether the model now has this value for the attribute, while the node still has the other one. */
function changesTo(node: ZovNode, name: string, answer: boolean): boolean {
  const value = readLatest(node, name)
  return (
    value !== undefined && isValueTrue(value) === answer && isValueTrue(node.getAttribute(name)) !== answer
  )
}

/** Returns the value that the model now has for an attribute, or undefined if that is static or not known yet. */
export function readLatest(node: ZovNode, name: string): unknown {
  const expression = node.getTag().evaluated.get(name)
  return expression && (getLocalValue(expression) ?? getAnsweredValue(expression))
}
