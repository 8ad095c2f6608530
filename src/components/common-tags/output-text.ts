import {
  elementOf,
  getCSSClassNameIndex,
  getTextValue,
  hasOnlyChanged,
  readInteger,
  type TypeHandler,
  type ZovNode,
} from '#page'

/** The least that a truncated text shows, dots included. */
const SHORTEST = 15

/** The letters that are written from right to left, such as the Hebrew and the Arabic ones. */
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u

/** A word that is longer than any number, such as an address. */
const LONG_WORD = /\S{20}/

/** A text of the model or of the page document. */
export const outputText: TypeHandler = {
  create(node) {
    const root = document.createElement('span')
    if (getCSSClassNameIndex(getTextValue(node.getAttribute('styleClass')), 'zov-text-sectiontitle') >= 0) {
      root.role = 'heading'
      root.ariaLevel = '2'
    }
    if (getLimit(node) > 0) root.className = 'zov-outputText-truncateAt'
    showText(root, node)
    return root
  },

  refresh(node, changes) {
    if (!hasOnlyChanged(changes, 'value')) return false
    showText(elementOf(node)!, node)
    return true
  },
}

function showText(root: HTMLElement, node: ZovNode): void {
  const text = getTextValue(node.getAttribute('value'))
  const limit = getLimit(node)
  if (limit > 0) root.setAttribute('zov-data-value', text)
  const shown = limit > 0 && text.length > limit ? `${cut(text, limit - 3)}...` : text
  // For the sake of what stands beside it. Not always: the browser takes a quarter longer to lay out such texts.
  if (RIGHT_TO_LEFT.test(shown)) root.dir = 'auto'
  const isLong = LONG_WORD.test(shown)
  if (isLong || root.firstChild) root.classList.toggle('zov-outputText-longWord', isLong)
  // Changing the text that is there costs the browser less than another one in its place.
  if (root.firstChild) root.firstChild.nodeValue = shown
  else root.textContent = shown
}

/** The beginning of a text, without the half of a character that takes two places. */
function cut(text: string, length: number): string {
  return text.slice(0, length).replace(/[\ud800-\udbff]$/, '')
}

/** How long a text may be; 0 when any length is right, or the text is still to come. */
function getLimit(node: ZovNode): number {
  const truncateAt = readInteger(node.getAttribute('truncateAt'), 0)
  const isLimited = truncateAt > 0 && node.getAttribute('value') !== undefined
  return isLimited ? Math.max(truncateAt, SHORTEST) : 0
}
