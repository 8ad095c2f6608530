import { ZovNylDomUtils } from './dom-utils.ts'

/**
 * Identifies a series of checks that share their results about common ancestors. The results are stored as attributes
 * of these elements. Those of other series are ignored.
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

/** Determines which elements can have the focus, and which are tab stops. */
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
    // This comes last because computed styles are slow.
    return ZovNylFocusUtils.isConnectedAndVisible(element, context) ? FILTER_ACCEPT : FILTER_REJECT
  }

  /** Whether the element is in the document, and neither the element nor any ancestor is hidden. */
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

  /** Returns the result that this series of checks has stored for the element. */
  static calculateCachedValue(element: Element, context: FocusContext, name: string): boolean | undefined {
    const mark = element.getAttribute(name)
    if (mark === context.positiveValue) return true
    return mark === context.negativeValue ? false : undefined
  }

  /** Returns the first tab stop among an element and its descendants. With `exclusive`, the element is skipped. */
  static getFirstTabStop(element: HTMLElement, exclusive: boolean): HTMLElement | null {
    return ZovNylDomUtils.getFirstElementMatch(element, exclusive, ZovNylFocusUtils.isTabStop)
  }

  static getLastTabStop(element: HTMLElement, exclusive: boolean): HTMLElement | null {
    return ZovNylDomUtils.getLastElementMatch(element, exclusive, ZovNylFocusUtils.isTabStop)
  }

  /** Returns the next tab stop in `context` or in the document. With `startOutside`, it is after the element's end. */
  static getNextTabStop(
    element: HTMLElement,
    context: Element | null,
    startOutside: boolean,
  ): HTMLElement | null {
    return ZovNylDomUtils.getNextElementMatch(element, context, startOutside, ZovNylFocusUtils.isTabStop)
  }

  /** Focuses the first tab stop, and returns it if there is one. */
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

/**
 * Whether an element is visible. It counts as visible if only a style sheet removes it from the layout, as with a popup
 * that is about to open.
 */
function isVisible(element: HTMLElement): boolean {
  const { display, visibility } = getComputedStyle(element)
  return visibility !== 'hidden' && !(display === 'none' && element.style.display === 'none')
}
