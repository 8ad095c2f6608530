type Content = (Node | string)[]

export function createElement<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  className: string,
  ...content: Content
): HTMLElementTagNameMap[Name] {
  const element = document.createElement(name)
  element.className = className
  if (content.length > 0) element.append(...content)
  return element
}

export function createBlock(className: string, ...content: Content): HTMLElement {
  return createElement('div', className, ...content)
}

/** Creates a block that acts as a button and can have the focus. */
export function createButton(className: string, ...content: Content): HTMLElement {
  const button = createBlock(className, ...content)
  button.role = 'button'
  button.tabIndex = 0
  return button
}
