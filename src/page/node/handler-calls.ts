import $ from 'jquery'
import { nodeOf } from './elements.ts'

/** Tells the handlers of a view or of an element, and of all inside it, that it is about to go. */
export function processPreDestroy(elements: JQuery): void {
  for (const element of findMarked(elements, 'zov-has-predestroy')) callHandler(element, 'preDestroy')
}

/** Gives the handlers their last call for each element, once. */
export function processDestroy(elements: JQuery): void {
  for (const element of findMarked(elements, 'zov-has-destroy')) {
    element.classList.remove('zov-has-destroy')
    callHandler(element, 'destroy')
  }
}

/** Tells the handlers of elements that stay, and of all inside, that style sheets may say something else of them. */
export function processRestyle(elements: JQuery): void {
  for (const element of findMarked(elements, 'zov-has-restyle')) callHandler(element, 'restyle')
}

/** Takes the root element of a node out of the page, with its handlers' last calls. False when it has no node. */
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

/** The page goes on its way even when a handler fails. */
function callHandler(element: HTMLElement, operation: 'preDestroy' | 'destroy' | 'restyle'): void {
  const node = nodeOf(element)
  try {
    node?.getTypeHandler()?.[operation]?.($(element), node)
  } catch (error) {
    console.error(error)
  }
}
