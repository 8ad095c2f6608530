import { getCSSClassNameIndex, getTextValue, type ZovNode } from '#page'

/** The least that a truncated text shows, dots included. */
const SHORTEST = 15

/** A text of the model or of the page document. */
export function outputText(node: ZovNode): HTMLElement {
  const root = document.createElement('span')
  const text = getTextValue(node.getAttribute('value'))
  root.textContent = text
  if (getCSSClassNameIndex(node.getAttribute('styleClass'), 'zov-text-sectiontitle') >= 0)
    root.role = 'heading'

  const truncateAt = Number.parseInt(node.getAttribute('truncateAt'), 10)
  if (truncateAt > 0 && node.getAttribute('value') !== undefined) {
    const limit = Math.max(truncateAt, SHORTEST)
    root.className = 'zov-outputText-truncateAt'
    root.setAttribute('zov-data-value', text)
    if (text.length > limit) root.textContent = `${text.slice(0, limit - 3)}...`
  }
  return root
}
