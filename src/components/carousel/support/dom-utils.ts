type Match<Value> = (element: HTMLElement, value: Value) => boolean

/** Ways through the tree of elements. Whoever finds nothing gets null. */
export class ZovNylDomUtils {
  /** The element is what is looked for. */
  static readonly FILTER_ACCEPT = 1
  /** Neither the element nor anything inside it is. */
  static readonly FILTER_REJECT = 0
  /** The element is not, but something inside it may be. */
  static readonly FILTER_SKIP = -1

  /** The tab index as it was specified. */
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

  /** The first match at or inside an element; only inside when `exclusive`. */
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
   * The first match behind the beginning of an element; behind its end when `exclusive`. Nothing outside the context
   * element is searched, or nothing outside the document.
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

  /** The node itself, or the nearest element around it. */
  static getElement(node: Node | null): Element | null {
    return node instanceof Element ? node : (node?.parentElement ?? null)
  }

  static getElementByIdInSubtree(root: Element, id: string): HTMLElement | null {
    return ZovNylDomUtils.getFirstElementMatch(root, true, element => element.id === id)
  }
}

/** The elements at and inside an element, in document order. */
function within(element: Element, exclusive: boolean): HTMLElement[] {
  const inside = element.querySelectorAll<HTMLElement>('*')
  return exclusive ? [...inside] : [element as HTMLElement, ...inside]
}
