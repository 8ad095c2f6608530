import { ZovNylDomUtils } from './dom-utils.ts'

/**
 * Shares what a series of questions has found out about the elements around the ones in question. The marks stay on
 * these; those of another series count for nothing.
 */
interface FocusContext {
  positiveValue?: string
  negativeValue?: string
}

const CACHE = 'data-zovFoc'

const FOCUSABLE = new Set([
  'area',
  'body',
  'button',
  'frame',
  'iframe',
  'isindex',
  'object',
  'select',
  'textarea',
])

/** Knows which elements take the keyboard's focus, and which of them the tab key stops at. */
export class ZovNylFocusUtils {
  static focusElement(element: HTMLElement): void {
    element.focus()
  }

  static isTabStop(element: HTMLElement | null): boolean {
    return element !== null && element.tabIndex > -1 && ZovNylFocusUtils.isFocusable(element)
  }

  static isFocusable(element: HTMLElement | null, context?: FocusContext): boolean {
    return ZovNylFocusUtils.acceptFocusableNode(element, context) === ZovNylDomUtils.FILTER_ACCEPT
  }

  static acceptFocusableNode(element: HTMLElement | null, context?: FocusContext): number {
    const { FILTER_ACCEPT, FILTER_REJECT, FILTER_SKIP, getTabIndex } = ZovNylDomUtils
    if (!(element instanceof Element) || (element as HTMLInputElement).disabled) return FILTER_REJECT
    if (Number(getTabIndex(element)) < -1) return FILTER_REJECT
    if (!isFocusableType(element)) return FILTER_SKIP
    // Comes last, as computed styles take long.
    return ZovNylFocusUtils.isConnectedAndVisible(element, context) ? FILTER_ACCEPT : FILTER_REJECT
  }

  /** Whether the element is in the document, and neither it nor anything around it is hidden. */
  static isConnectedAndVisible(element: HTMLElement, context?: FocusContext): boolean {
    if (context && !context.positiveValue) {
      const time = Date.now()
      Object.assign(context, { positiveValue: `y${time}`, negativeValue: `n${time}` })
    }
    const known = context && ZovNylFocusUtils.calculateCachedValue(element, context, CACHE)
    if (known !== undefined) return known
    const { parentElement: parent } = element
    const isRoot = element === document.documentElement
    const answer =
      isVisible(element) &&
      (isRoot || (parent !== null && ZovNylFocusUtils.isConnectedAndVisible(parent, context)))
    if (context) ZovNylFocusUtils.setCacheValue(element, context, CACHE, answer)
    return answer
  }

  static setCacheValue(element: Element, context: FocusContext, name: string, answer: boolean): void {
    element.setAttribute(name, (answer ? context.positiveValue : context.negativeValue) ?? '')
  }

  /** What this series of questions has noted on the element. */
  static calculateCachedValue(element: Element, context: FocusContext, name: string): boolean | undefined {
    const mark = element.getAttribute(name)
    if (mark === context.positiveValue) return true
    return mark === context.negativeValue ? false : undefined
  }

  /** The first tab stop at or inside an element; only inside when `exclusive`. */
  static getFirstTabStop(element: HTMLElement, exclusive: boolean): HTMLElement | null {
    return ZovNylDomUtils.getFirstElementMatch(element, exclusive, ZovNylFocusUtils.isTabStop)
  }

  static getLastTabStop(element: HTMLElement, exclusive: boolean): HTMLElement | null {
    return ZovNylDomUtils.getLastElementMatch(element, exclusive, ZovNylFocusUtils.isTabStop)
  }

  /** The next tab stop within the context element, or in the document; behind the element when `startOutside`. */
  static getNextTabStop(
    element: HTMLElement,
    context: Element | null,
    startOutside: boolean,
  ): HTMLElement | null {
    return ZovNylDomUtils.getNextElementMatch(element, context, startOutside, ZovNylFocusUtils.isTabStop)
  }

  /** Answers the element that has the focus now, if there is a tab stop. */
  static focusFirstTabStop(element: HTMLElement): HTMLElement | null {
    const first = ZovNylFocusUtils.getFirstTabStop(element, false)
    first?.focus()
    return first
  }

  static focusLastTabStop(element: HTMLElement): HTMLElement | null {
    const last = ZovNylFocusUtils.getLastTabStop(element, false)
    last?.focus()
    return last
  }
}

function isFocusableType(element: Element): boolean {
  const name = element.tagName.toLowerCase()
  if (FOCUSABLE.has(name)) return true
  const tabIndex = ZovNylDomUtils.getTabIndex(element)
  if (name !== 'a' && name !== 'input') return tabIndex !== null && Number(tabIndex) >= -1
  if (name === 'a' && !element.hasAttribute('href') && tabIndex === null) return false
  const { type, isContentEditable } = element as HTMLInputElement
  return type !== 'hidden' || isContentEditable
}

/** What a style sheet alone takes out of the layout counts as visible, such as a popup that is about to be shown. */
function isVisible(element: HTMLElement): boolean {
  const { display, visibility } = getComputedStyle(element)
  return visibility !== 'hidden' && !(display === 'none' && element.style.display === 'none')
}
