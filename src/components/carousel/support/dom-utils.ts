type Match<Value> = (element: HTMLElement, value: Value) => boolean

/** Finds elements in the document. Methods return null if there is none. */
export class ZovNylDomUtils {
  /** The element matches. */
  static readonly FILTER_ACCEPT = 1
  /** Neither the element nor anything inside it matches. */
  static readonly FILTER_REJECT = 0
  /** The element does not match, but something inside it may. */
  static readonly FILTER_SKIP = -1

  /** Returns the tab index as it was specified. */
  static getTabIndex(element: Element): string | null {
    return element.getAttribute('tabindex')
  }

  static isAncestorOrSelf(ancestor: Node | null, node: Node): boolean {
    return ancestor?.contains(node) ?? false
  }

  static isAncestor(ancestor: Node | null, node: Node): boolean {
    return ancestor !== node && ZovNylDomUtils.isAncestorOrSelf(ancestor, node)
  }

  static getFirstChildNodeByType(parent: Node, kind: number): Node | null {
    return Array.from(parent.childNodes).find(({ nodeType }) => nodeType === kind) ?? null
  }

  static getFirstChildElement(parent: Element): Element | null {
    return parent.firstElementChild
  }

  static getLastChildElement(parent: Element): Element | null {
    return parent.lastElementChild
  }

  static getPreviousElement(element: Element | null): Element | null {
    return element?.previousElementSibling ?? null
  }

  static getNextElement(element: Element | null): Element | null {
    return element?.nextElementSibling ?? null
  }

  /** Returns the first match among an element and its descendants. With `exclusive`, the element is skipped. */
  static getFirstElementMatch<Value = undefined>(
    element: Element,
    exclusive: boolean,
    matches: Match<Value>,
    value?: Value,
  ): HTMLElement | null {
    return within(element, exclusive).find(candidate => matches(candidate, value!)) ?? null
  }

  static getLastElementMatch<Value = undefined>(
    element: Element,
    exclusive: boolean,
    matches: Match<Value>,
    value?: Value,
  ): HTMLElement | null {
    return within(element, exclusive).findLast(candidate => matches(candidate, value!)) ?? null
  }

  /**
   * Returns the first match after the start of an element or, with `exclusive`, after its end. The search ends with the
   * context element, or else with the document.
   */
  static getNextElementMatch<Value = undefined>(
    element: Element,
    context: Element | null,
    exclusive: boolean,
    matches: Match<Value>,
    value?: Value,
  ): HTMLElement | null {
    const { getFirstElementMatch } = ZovNylDomUtils
    let found = exclusive ? null : getFirstElementMatch(element, true, matches, value)
    for (let current: Element | null = element; !found && current && current !== context; ) {
      const next: Element | null = current.nextElementSibling
      if (next) found = getFirstElementMatch(next, false, matches, value)
      current = next ?? current.parentElement
    }
    return found
  }

  /** Returns the node itself if it is an element, otherwise its parent element. */
  static getElement(node: Node | null): Element | null {
    return node instanceof Element ? node : (node?.parentElement ?? null)
  }

  static getElementByIdInSubtree(root: Element, id: string): HTMLElement | null {
    return ZovNylDomUtils.getFirstElementMatch(root, true, element => element.id === id)
  }
}

/** Returns an element and its descendants in document order. With `exclusive`, only the descendants. */
function within(element: Element, exclusive: boolean): HTMLElement[] {
  const inside = element.querySelectorAll<HTMLElement>('*')
  return exclusive ? [...inside] : [element as HTMLElement, ...inside]
}
