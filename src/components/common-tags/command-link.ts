import $ from 'jquery'
import { enableSwipe, enableTapHold, getObjectValue, isValueTrue, type ZovNode } from '#page'
import { actOnTap } from './command.ts'
import { createHiddenLabel } from './hidden-label.ts'

/** Acts as a button does, but looks like a text or like what stands in it. */
export function commandLink(node: ZovNode): HTMLElement {
  const link = document.createElement('a')
  const isDisabled = () => isValueTrue(node.getAttribute('disabled'))
  const isReadOnly = () => isValueTrue(node.getAttribute('readOnly'))
  link.role = 'link'
  if (isDisabled()) link.ariaDisabled = 'true'
  else if (isReadOnly()) link.ariaReadOnly = 'true'
  // Screen readers offer the action of links that lead somewhere.
  else link.href = '#'
  $(link).on('click', event => {
    event.preventDefault()
    event.stopPropagation()
  })
  actOnTap(link, node, () => isDisabled() || isReadOnly())

  const text = getObjectValue(node.getAttribute('text'))
  const name = getObjectValue(node.getAttribute('shortDesc')) ?? text
  if (text !== null) link.append(createHiddenLabel(text))
  if (name !== null) link.ariaLabel = String(name)
  enableSwipe($(link))
  enableTapHold($(link))
  link.append(...node.renderSubNodes())
  return link
}
