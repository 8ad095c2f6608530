import $ from 'jquery'
import {
  createBlock,
  createButton,
  getScrollPosition,
  getTextValue,
  modes,
  restoreScrollPosition,
  userText,
  type ZovNode,
} from '#page'

type Orientation = 'landscape' | 'portrait'
type Part = 'contentContainer' | 'navLandscape' | 'screenPortrait' | 'button' | 'navPortrait'

const DEFAULT_WIDTH = '31.25%'

export function findPart(root: HTMLElement, part: Part): HTMLElement | null {
  return root.querySelector(`:scope > .zov-panelSplitter_inner > .zov-panelSplitter_${part}`)
}

export function getOrientation(): Orientation {
  const { clientWidth, clientHeight } = document.body
  return clientWidth < clientHeight ? 'portrait' : 'landscape'
}

/**
 * Adds the navigator to a splitter: a column beside the content, and one that slides in over it when the user taps a
 * button. The device's orientation determines which of them contains the elements.
 */
export function addNavigator(root: HTMLElement, node: ZovNode, elements: HTMLElement[]): void {
  root.style.setProperty('--navigator-width', readWidth(node.getAttribute('position')))
  const beside = createBlock('zov-panelSplitter_navLandscape zov-scrollable')
  const screen = createBlock('zov-panelSplitter_screenPortrait')
  const button = createButton('zov-panelSplitter_button')
  const above = createBlock('zov-panelSplitter_navPortrait zov-scrollable')
  beside.role = above.role = 'navigation'
  above.id = `${node.getId()}::navp`
  button.title = getTextValue(
    node.getAttribute('navigatorTitle') ?? userText('zov_panelSplitter_NAVIGATOR_TOGGLE_BUTTON'),
  )
  button.setAttribute('aria-owns', above.id)
  $([button, screen]).tap(event => {
    event.preventDefault()
    event.stopPropagation()
    discloseNavigator(root, !button.classList.contains('disclosed'))
  })

  root.firstElementChild!.append(beside, screen, button, above)
  const column = root.dataset['orientation'] === 'landscape' ? beside : above
  column.append(...elements)
  showOrientation(root)
  let width = document.body.clientWidth
  // The observer is released with the element.
  new ResizeObserver(() => {
    const { clientWidth } = document.body
    const isKeyboard = clientWidth === width && getOrientation() === 'landscape' && isTyping()
    width = clientWidth
    if (!isKeyboard) followOrientation(root)
  }).observe(root)
}

/** Whether an on-screen keyboard may be open. It reduces the height of the window, which then looks rotated. */
function isTyping(): boolean {
  return document.activeElement?.matches('input, textarea') ?? false
}

/** Returns the width of the navigator. A preview does not know the values of expressions. */
function readWidth(position: unknown): string {
  const text = getTextValue(position)
  return text === '' || (modes.dtmode && text.startsWith('#')) ? DEFAULT_WIDTH : text
}

/** Slides the navigator in over the content, or out again. */
export function discloseNavigator(root: HTMLElement, isOpen: boolean): void {
  const button = findPart(root, 'button')
  const content = findPart(root, 'contentContainer')!
  if (!button) return
  button.classList.toggle('disclosed', isOpen)
  button.ariaExpanded = String(isOpen)
  findPart(root, 'navPortrait')!.ariaHidden = String(!isOpen)
  content.ariaHidden = String(isOpen)
  content.inert = isOpen
}

/** Moves the navigator to its other column when the device was rotated. */
function followOrientation(root: HTMLElement): void {
  const orientation = getOrientation()
  if (orientation === root.dataset['orientation']) return
  const columns = [findPart(root, 'navLandscape')!, findPart(root, 'navPortrait')!] as const
  const [from, to] = orientation === 'portrait' ? columns : ([columns[1], columns[0]] as const)

  // Not every browser notifies a field that loses the focus by being moved, and then its text would never be sent.
  if (from.contains(document.activeElement)) (document.activeElement as HTMLElement).blur()
  // Elements lose their scroll positions when they are moved or hidden.
  const scrollable = [...from.querySelectorAll('.zov-scrollable')]
  const positions = [from, ...scrollable].map(getScrollPosition)
  to.append(...from.children)
  root.dataset['orientation'] = orientation
  showOrientation(root)
  for (const [index, element] of [to, ...scrollable].entries()) {
    restoreScrollPosition(element, positions[index]!)
  }
}

function showOrientation(root: HTMLElement): void {
  const isPortrait = root.dataset['orientation'] === 'portrait'
  const { classList } = findPart(root, 'contentContainer')!
  classList.toggle('zov-portrait', isPortrait)
  classList.toggle('zov-landscape', !isPortrait)
  discloseNavigator(root, false)
}
