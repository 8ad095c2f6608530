import type { ZovNylCarouselPeer } from '../carousel-peer.ts'
import { ZovNylDomUtils } from '../support/dom-utils.ts'
import { ZovNylFocusUtils } from '../support/focus-utils.ts'

const { isAncestorOrSelf } = ZovNylDomUtils
const { focusElement, getFirstTabStop, getLastTabStop, getNextTabStop } = ZovNylFocusUtils

/** The focus goes from the carousel through its current item to what follows, and never into another item. */
export function enableFocusOrder(peer: ZovNylCarouselPeer): void {
  const { root, view } = peer.elements
  // Where nothing follows, it begins anew.
  const findExit = () => getNextTabStop(view, null, true) ?? root
  const enterItem = (item: HTMLElement, isBack: boolean) =>
    isBack ? (getLastTabStop(item, false) ?? root) : (getFirstTabStop(item, false) ?? findExit())
  const leaveItem = (isBack: boolean) => (isBack ? root : findExit())

  /** Where the tab key leads from an element; nothing where the browser knows the way. */
  const findNext = (from: HTMLElement, isBack: boolean): HTMLElement | null => {
    const item = peer.currentItem
    if (!item) return null
    if (isAncestorOrSelf(item, from)) {
      const edge = isBack ? getFirstTabStop(item, false) : getLastTabStop(item, false)
      return from === edge ? leaveItem(isBack) : null
    }
    if (isAncestorOrSelf(view, from)) return leaveItem(isBack)
    const isBeside = isBack ? isAncestorOrSelf(findExit(), from) : from === root
    return isBeside ? enterItem(item, isBack) : null
  }

  root.addEventListener('keydown', event => {
    if (event.key !== 'Tab') return
    const next = findNext(event.target as HTMLElement, event.shiftKey)
    if (!next) return
    event.preventDefault()
    event.stopPropagation()
    focusElement(next)
  })

  // Phones have keys of their own that lead from field to field.
  view.addEventListener('focusin', ({ target, relatedTarget }) => {
    const item = peer.currentItem
    const to = target as HTMLElement
    const from = relatedTarget as HTMLElement | null
    if (!item || isAncestorOrSelf(item, to)) return
    const isBack = from !== null && (to.compareDocumentPosition(from) & Node.DOCUMENT_POSITION_FOLLOWING) > 0
    focusElement(from && isAncestorOrSelf(item, from) ? leaveItem(isBack) : enterItem(item, isBack))
    // The browser has brought the item into view.
    view.scrollTo(0, 0)
  })
}
