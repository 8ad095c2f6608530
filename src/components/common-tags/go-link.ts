import { getObjectValue, getTextValue, isValueTrue, type ZovNode } from '#page'
import { createHiddenLabel } from './hidden-label.ts'

/** A link to a URL outside the application. The web view itself opens it. */
export function goLink(node: ZovNode): HTMLElement {
  const text = getObjectValue(node.getAttribute('text'))
  const link = isValueTrue(node.getAttribute('disabled')) ? createDisabledLink(text) : createLink(node, text)
  link.role = 'link'
  const description = getObjectValue(node.getAttribute('shortDesc'))
  if (description !== null) link.ariaLabel = String(description)
  link.append(...node.renderSubNodes())
  return link
}

/**
 * The allowed protocols, since URLs may come from data. With any other, links only lead to pages of the package, unless
 * the page document itself names the protocol, such as that of another app on the phone.
 */
const ALLOWED = ['http:', 'https:', 'mailto:', 'tel:', 'sms:', 'geo:']

function createLink(node: ZovNode, text: unknown): HTMLElement {
  const link = document.createElement('a')
  const address = getTextValue(node.getAttribute('url'))
  link.append(getTextValue(text))
  // An empty `href` would reload the application. What follows checks the URL as the browser has parsed it.
  if (address) link.href = address
  const isInPackage = link.href.startsWith(new URL('.', document.baseURI).href)
  const written = node.getTag().getAttribute('url')?.trimStart().toLowerCase()
  const isWritten = written?.startsWith(link.protocol)
  const isAllowed = ALLOWED.includes(link.protocol) || (isWritten && link.protocol !== 'javascript:')
  if (!isAllowed && !isInPackage) link.removeAttribute('href')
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
