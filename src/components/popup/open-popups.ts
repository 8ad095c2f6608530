import $ from 'jquery'
import { uuid } from '#base'
import {
  _setNonPrimitiveElementData,
  addCover,
  blurFocusedInput,
  createBlock,
  elementOf,
  findBodyPage,
  findCurrentContainer,
  getScrollPosition,
  getTextValue,
  isValueTrue,
  motionTime,
  nodeOf,
  processDestroy,
  removeCover,
  replaceElement,
  restoreScrollPosition,
  returnFocus,
  userText,
  type ZovNode,
} from '#page'
import { type Placement, placePopup } from './placement.ts'

/** A popup on screen. Its element lies over the views, outside the page that contains its node. */
interface OpenPopup {
  element: HTMLElement
  /** Lies behind the popup and blocks the page. */
  screen: HTMLElement
  /** The element that had the focus before. */
  focused: Element | null
  observer: ResizeObserver
}

/** The open popups by the ids of their nodes, in the order in which they were opened. */
const openPopups = new Map<string, OpenPopup>()

/** The popup that was closed a moment ago. One that it has opened returns the focus to the same element. */
let closing: OpenPopup | undefined

/** How long a closed popup still blocks the page, so that the tap that closed it does not hit anything behind it. */
const CLOSING_TIME = 300

/** How long an opened popup ignores taps beside it, as the second of a double tap was meant for what opened it. */
const DOUBLE_TAP_TIME = 300

/** Where a popup starts to slide in, relative to its place. */
const SLIDES: Record<string, string> = {
  slideUp: '0 300px',
  slideDown: '0 -300px',
  slideLeft: '300px 0',
  slideRight: '-300px 0',
}

export function isOpen(node: ZovNode): boolean {
  return openPopups.has(node.getId())
}

/** Opens a popup. If it is open already, it is re-rendered and keeps its state. */
export function openPopup(node: ZovNode): void {
  const before = openPopups.get(node.getId())
  const position = before && getScrollPosition(before.element)
  const element = createElement(node)
  const focused = (before ?? closing)?.focused ?? document.activeElement
  const fill = () => {
    element.append(...node.renderSubNodes())
    // The popup is named by its first text, or else like the element that opened it.
    const title = element.querySelector('.zov-outputText') ?? focused
    element.setAttribute('aria-labelledby', title?.id ?? '')
    return [element]
  }
  if (before) replaceElement(before.element, fill)
  else fill()
  const placement = readPlacement(node)
  const popup: OpenPopup = {
    element,
    screen: before?.screen ?? createScreen(node),
    focused,
    observer: new ResizeObserver(() => placePopup(element, placement)),
  }
  element.setAttribute('data-screenId', popup.screen.id)
  openPopups.set(node.getId(), popup)
  leaveTopInUse()
  // Values that arrive later can make the popup larger.
  for (const sized of [element, placement.view]) popup.observer.observe(sized)
  const close = () => closePopup(node.getId())
  if (before) {
    addCover(element, close)
    forget(before)
    placePopup(element, placement)
    restoreScrollPosition(element, position!)
    return
  }
  // A popup that was closed a moment ago may have left an element with the same id.
  document.getElementById(element.id)?.remove()
  findBodyPage().append(popup.screen, element)
  addCover(element, close)
  element.focus({ preventScroll: true })
  const from = SLIDES[node.getAttribute('animation')]
  if (from)
    element.animate({ translate: [from, '0 0'] }, { duration: motionTime(250), easing: 'ease-in-out' })
}

/** Closes the popup with this id. Its nodes are kept for the next time. */
export function closePopup(id: string): void {
  const popup = openPopups.get(id)
  if (!popup) return
  // The field being edited reports its value.
  if (popup.element.contains(document.activeElement)) blurFocusedInput(null)
  openPopups.delete(id)
  closing = popup
  for (const other of openPopups.values()) {
    if (popup.element.contains(other.focused)) other.focused = popup.focused
  }
  // Anything that the user does in it from now on would be lost.
  popup.element.inert = true
  leaveTopInUse()
  nodeOf(popup.element)!.setAttributeResolvedValue('_renderPopup', false)
  for (const part of [popup.element, popup.screen]) {
    part.animate({ opacity: 0 }, { duration: CLOSING_TIME, fill: 'forwards' })
  }
  setTimeout(() => {
    // Skips `preDestroy`, which would save the state of the content: another view may be on screen by now.
    processDestroy($(popup.element))
    $([popup.element, popup.screen]).remove()
    forget(popup)
    if (closing === popup) closing = undefined
    returnFocus(popup.focused)
  }, CLOSING_TIME)
}

/** If several popups are open, only the last one responds to the user. */
function leaveTopInUse(): void {
  const popups = [...openPopups.values()]
  for (const popup of popups) popup.element.inert = popup !== popups.at(-1)
}

/** Closes all popups, the latest first. */
export function closePopups(): void {
  for (const id of [...openPopups.keys()].reverse()) closePopup(id)
}

function forget({ element, observer }: OpenPopup): void {
  observer.disconnect()
  removeCover(element)
}

function createElement(node: ZovNode): HTMLElement {
  const styleClass = getTextValue(node.getAttribute('styleClass'))
  const element = createBlock(`zov-node zov-popup zov-scrollable ${styleClass}`)
  element.id = `${node.getId()}::popupElement`
  element.role = 'dialog'
  element.tabIndex = -1
  element.style.cssText = getTextValue(node.getAttribute('inlineStyle'))
  dismissByKey(element, node)
  _setNonPrimitiveElementData(element, 'zovNode', node)
  return element
}

function createScreen(node: ZovNode): HTMLElement {
  const screen = createBlock('popupTransparentScreen')
  screen.id = uuid()
  if (isValueTrue(node.getAttribute('autoDismiss'))) {
    screen.role = 'button'
    screen.tabIndex = 0
    screen.ariaLabel = userText('zov_popup_DISMISS_BUTTON_LABEL')
  }
  dismissByKey(screen, node)
  const opened = performance.now()
  $(screen)
    .tap(() => {
      if (performance.now() - opened > DOUBLE_TAP_TIME) dismiss(node)
    })
    .on('click mousedown mouseup mousemove touchstart touchmove touchend', event => {
      event.preventDefault()
      event.stopPropagation()
    })
  return screen
}

/** Closes the popup when the user wants to return to the page, if the popup allows that. */
function dismiss(node: ZovNode): void {
  if (isValueTrue(node.getAttribute('autoDismiss'))) closePopup(node.getId())
}

function dismissByKey(part: HTMLElement, node: ZovNode): void {
  part.addEventListener('keydown', event => {
    if (event.key === 'Escape') dismiss(node)
  })
}

/** Returns where to place a popup: next to the component that its behaviour specifies, or else to the whole view. */
function readPlacement(node: ZovNode): Placement {
  const { align, target } = node.getAttribute('_showPopupAttributes')
  const view = findCurrentContainer()!.querySelector<HTMLElement>(':scope > .zov-view')!
  return { view, align, target: (target && elementOf(target)) || view }
}
