/**
 * Returns the position of a whole class name, or -1. Only spaces separate names. The search creates no strings, because
 * it runs on every update of every component.
 */
export function getCSSClassNameIndex(classes: string | null | undefined, name: string): number {
  if (!classes || !name) return -1
  for (let at = classes.indexOf(name); at >= 0; at = classes.indexOf(name, at + 1)) {
    const end = at + name.length
    if ((at === 0 || classes[at - 1] === ' ') && (end === classes.length || classes[end] === ' ')) return at
  }
  return -1
}

/** Puts a class in front of the others. Returns false if the element already has it. */
export function addCSSClassName(element: Element, name: string | null | undefined): boolean {
  if (!name) return false
  const classes = element.getAttribute('class')
  if (getCSSClassNameIndex(classes, name) >= 0) return false
  element.setAttribute('class', classes ? `${name} ${classes}` : name)
  return true
}

/** Removes a class. Returns false if the element does not have it. */
export function removeCSSClassName(element: Element, name: string | null | undefined): boolean {
  if (!name) return false
  const classes = element.getAttribute('class') ?? ''
  const at = getCSSClassNameIndex(classes, name)
  if (at < 0) return false
  element.setAttribute('class', classes.slice(0, at) + classes.slice(at + name.length + 1))
  return true
}

export function addOrRemoveCSSClassName(add: boolean, element: Element, name: string | null): boolean {
  return add ? addCSSClassName(element, name) : removeCSSClassName(element, name)
}
