import { getLocalValue } from '#el'
import { nodeAround } from '../node/elements.ts'
import { getPageRootNode } from '../node/page-root.ts'
import { isInPage } from '../node/row-context.ts'
import { isValueTrue } from '../node/value-tests.ts'
import { VisitContext, VisitResult } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'

/**
 * Has the field that the user is in hand over what he has entered, when the model wants to take it from him. True when it
 * has been asked to: its event comes next, and the page has to stay as it is for that.
 */
export function handOverEndangered(): boolean {
  const node = findNodeInUse()
  return node !== undefined && isEndangered(node) && leaveField()
}

/** The user can be in a field no longer whose row has gone. He hears that nothing has become of what he entered there. */
export function leaveLostField(): void {
  const node = findNodeInUse()
  if (node && !isInPage(node)) leaveField()
}

function findNodeInUse(): ZovNode | undefined {
  const focused = document.activeElement
  const node = focused ? nodeAround(focused) : undefined
  return node?.getAttribute('__attrToValidate') ? node : undefined
}

/** False when a script has brought the user back at once. */
function leaveField(): boolean {
  const focused = document.activeElement as HTMLElement
  focused.blur()
  return document.activeElement !== focused
}

/** Whether the model has a node hidden or disabled now that is still in use on the page. */
export function isEndangered(used: ZovNode): boolean {
  const around: ZovNode[] = []
  for (let node: ZovNode | null = used; node; node = node.getParent()) around.push(node)
  let isInDanger = false
  getPageRootNode()?.visit(new VisitContext({ zovNodes: around }), (_context, node) => {
    isInDanger =
      changesTo(node, 'rendered', false) ||
      (node === used && (changesTo(node, 'disabled', true) || changesTo(node, 'readOnly', true)))
    return isInDanger ? VisitResult.COMPLETE : VisitResult.ACCEPT
  })
  return isInDanger
}

/** Whether the model has another answer than the node, and this one. */
function changesTo(node: ZovNode, name: string, answer: boolean): boolean {
  const expression = node.getTag().evaluated.get(name)
  if (!expression) return false
  const value = getLocalValue(expression)
  return (
    value !== undefined && isValueTrue(value) === answer && isValueTrue(node.getAttribute(name)) !== answer
  )
}
