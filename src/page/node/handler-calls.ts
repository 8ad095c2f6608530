import $ from 'jquery'
import { nodeOf } from './elements.ts'

/** Calls the handlers' `preDestroy` for elements that are about to be removed, and for all elements inside them. */
export function processPreDestroy(elements: JQuery): void {
  for (const element of findMarked(elements, 'zov-has-predestroy')) callHandler(element, 'preDestroy')
}

/** Calls the handlers' `destroy`, once for each element. */
export function processDestroy(elements: JQuery): void {
  for (const element of findMarked(elements, 'zov-has-destroy')) {
    element.classList.remove('zov-has-destroy')
    callHandler(element, 'destroy')
  }
}

/** Calls the handlers' `restyle` for elements whose surroundings have changed, as other style rules may apply now. */
export function processRestyle(elements: JQuery): void {
  for (const element of findMarked(elements, 'zov-has-restyle')) callHandler(element, 'restyle')
}

/** Removes a node's root element from the page, after its handlers' final calls. Returns false if it has no node. */
export function removeZovDomNode(element: Element): boolean {
  if (!nodeOf(element)) return false
  const wrapped = $(element as HTMLElement)
  processPreDestroy(wrapped)
  processDestroy(wrapped)
  wrapped.remove()
  return true
}

function findMarked(elements: JQuery, className: string): HTMLElement[] {
  const marked = elements.get().flatMap(element => [element, ...element.querySelectorAll(`.${className}`)])
  return (marked as HTMLElement[]).filter(element => element.classList.contains(className))
}

/** Calls a handler's operation and logs its errors, so that the page keeps working when a handler fails. */
function callHandler(element: HTMLElement, operation: 'preDestroy' | 'destroy' | 'restyle'): void {
  const node = nodeOf(element)
  try {
    node?.getTypeHandler()?.[operation]?.($(element), node)
  } catch (error) {
    console.error(error)
  }
}
