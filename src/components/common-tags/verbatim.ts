import type { ZovNode } from '#page'

/** Shows markup that the page document contains. Values of the model are never inserted into it. */
export function verbatim(node: ZovNode): HTMLElement {
  const root = document.createElement('div')
  root.innerHTML = node.getTag().getTextContent()
  // A content security policy may forbid style attributes in markup, but not styles that a script sets.
  for (const element of root.querySelectorAll<HTMLElement>('[style]')) {
    element.style.cssText = element.getAttribute('style')!
  }
  return root
}
