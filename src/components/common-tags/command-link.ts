import $ from 'jquery'
import { enableSwipe, enableTapHold, getObjectValue, isValueTrue, type ZovNode } from '#page'
import { actOnTap, isDisabled } from './command.ts'
import { createHiddenLabel } from './hidden-label.ts'

/** Acts like a button, but looks like text or like its own content. */
export function commandLink(node: ZovNode): HTMLElement {
  const link = document.createElement('a')
  link.role = 'link'
  if (isDisabled(node)) link.ariaDisabled = 'true'
  else if (isReadOnly(node)) link.ariaReadOnly = 'true'
  // Screen readers only offer to activate links that have an `href`.
  else link.href = '#'
  $(link).on('click', event => {
    event.preventDefault()
    event.stopPropagation()
  })
  actOnTap(link, tapped => isDisabled(tapped) || isReadOnly(tapped))

  const text = getObjectValue(node.getAttribute('text'))
  const name = getObjectValue(node.getAttribute('shortDesc')) ?? text
  if (text !== null) link.append(createHiddenLabel(text))
  if (name !== null) link.ariaLabel = String(name)
  enableSwipe($(link))
  enableTapHold($(link))
  link.append(...node.renderSubNodes())
  return link
}

function isReadOnly(link: ZovNode): boolean {
  return isValueTrue(link.getAttribute('readOnly'))
}
