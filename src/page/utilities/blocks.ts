/** A block element with these classes and this content. */
export function createBlock(className: string, ...content: (Node | string)[]): HTMLElement {
  const block = document.createElement('div')
  block.className = className
  if (content.length > 0) block.append(...content)
  return block
}
