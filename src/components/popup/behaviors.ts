import { Framework, getLocalValue, level } from '#el'
import {
  elementOf,
  getObjectValue,
  log,
  markNodeForUpdate,
  unmarkFailing,
  VisitContext,
  VisitResult,
  type ZovNode,
  type ZovTag,
} from '#page'
import { findNode } from './find-node.ts'
import { closePopup, isOpen } from './open-popups.ts'

/** Shows the popup that the behaviour names. */
export function processShowPopupBehavior(node: ZovNode, tag: ZovTag): void {
  const [popupId, alignId, align] = ['popupId', 'alignId', 'align'].map(name => readAttribute(tag, name))
  const popup = findPopup(popupId, node)
  if (!popup) return
  const target = alignId ? findNode(alignId, node) : null
  if (!isOpen(popup)) forgetFailures(popup)
  // Makes the focus return to this component when the popup closes, even if it was opened by touch.
  elementOf(node)?.focus({ preventScroll: true })
  popup.setAttributeResolvedValue('_showPopupAttributes', { popupId, alignId, align, target })
  popup.setAttributeResolvedValue('_renderPopup', true)
  markNodeForUpdate(popup, { _showPopupAttributes: true, _renderPopup: true })
}

/** Removes the marks and refused entries from when the popup was open before. They may belong to another record. */
function forgetFailures(popup: ZovNode): void {
  const refused: ZovNode[] = []
  popup.visit(new VisitContext(), (_context, node) => {
    unmarkFailing(node)
    if (node.isRefused('value')) refused.push(node)
    return VisitResult.ACCEPT
  })
  for (const node of refused) {
    node.__forgetRefused()
    markNodeForUpdate(node, { value: true })
  }
}

/** Closes the popup that the behaviour names, or else the one that its component is in. */
export function processClosePopupBehavior(node: ZovNode, tag: ZovTag): void {
  const popupId = readAttribute(tag, 'popupId')
  const popup = tag.getAttribute('popupId') ? findPopup(popupId, node) : null
  if (popup && isOpen(popup)) {
    closePopup(popup.getId())
    return
  }
  log.debug(
    `No element with the closePopupBehavior popupId found: ${popupId} so using the triggerNodeId=${node.getId()} instead`,
  )
  const around = findPopupAround(node)
  if (around) closePopup(around.getId())
  else log.debug('No nearest popup found for closing')
}

/** Returns the popup that contains a component, even if that has no element: a shape of a chart, or a removed row. */
function findPopupAround(node: ZovNode): ZovNode | null {
  let around: ZovNode | null = node
  while (around && around.getTag().getPrefixedName() !== 'zov:popup') around = around.getParent()
  return around
}

function findPopup(id: unknown, near: ZovNode): ZovNode | null {
  const popup = findNode(id, near, 'zov:popup')
  if (!popup) Framework.logp(level.WARNING, 'zov', 'popup', `No popup of the page has the id "${id}".`)
  return popup
}

function readAttribute(tag: ZovTag, name: string): unknown {
  return getObjectValue(getLocalValue(tag.getAttribute(name) ?? ''))
}
