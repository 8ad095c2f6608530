/** Tells the handlers of a view or of an element, and of all inside it, that it is about to go. */
export function processPreDestroy(_elements: JQuery): void {
  throw new Error('not built yet')
}

/** Takes the root element of a node out of the page, with its handlers' last calls. False when it has no node. */
export function removeZovDomNode(_element: Element): boolean {
  throw new Error('not built yet')
}
