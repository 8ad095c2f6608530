import { getObjectValue, getTextValue, isValueTrue, type ZovNode } from '#page'
import { createHiddenLabel } from './hidden-label.ts'

/** A link to an address outside the application. The web view follows it. */
export function goLink(node: ZovNode): HTMLElement {
  const text = getObjectValue(node.getAttribute('text'))
  const link = isValueTrue(node.getAttribute('disabled')) ? createDisabledLink(text) : createLink(node, text)
  link.role = 'link'
  const description = getObjectValue(node.getAttribute('shortDesc'))
  if (description !== null) link.ariaLabel = String(description)
  link.append(...node.renderSubNodes())
  return link
}

/** Links may come from the data. Beside these they lead to the pages of the package alone, not to other files. */
const ALLOWED = ['http:', 'https:', 'mailto:', 'tel:', 'sms:']

function createLink(node: ZovNode, text: unknown): HTMLElement {
  const link = document.createElement('a')
  const address = getTextValue(node.getAttribute('url'))
  link.append(getTextValue(text))
  // The element has read the address as the browser will; an empty one would load the application anew.
  if (address) link.href = address
  const isInPackage = link.href.startsWith(new URL('.', document.baseURI).href)
  if (!ALLOWED.includes(link.protocol) && !isInPackage) link.removeAttribute('href')
  return link
}

function createDisabledLink(text: unknown): HTMLElement {
  const link = document.createElement('span')
  link.ariaDisabled = 'true'
  if (text !== null) {
    link.append(createHiddenLabel(text))
    link.ariaLabel = String(text)
  }
  return link
}
