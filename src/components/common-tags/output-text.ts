import {
  elementOf,
  getCSSClassNameIndex,
  getTextValue,
  hasOnlyChanged,
  readInteger,
  type TypeHandler,
  type ZovNode,
} from '#page'

/** The minimum length of a truncated text, including the dots. */
const SHORTEST = 15

/** Letters that are written from right to left, such as Hebrew and Arabic ones, and the mark in Arabic dates. */
const RIGHT_TO_LEFT = /[\u0590-\u08ff\u200f\ufb1d-\ufdff\ufe70-\ufeff\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u

/** A word that is longer than any number, such as a URL. */
const LONG_WORD = /\S{20}/

/** An Arabic date. Browsers think that it can be broken at its marks, and make a column too narrow for it. */
const ARABIC_DATE = /^\S*\u200f\S*$/

/** Shows a text from the model or from the page document. */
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
  // Keeps what follows the text in its place. Only set when needed, since it makes the layout of a text 25% slower.
  if (RIGHT_TO_LEFT.test(shown)) root.classList.add('zov-outputText-rightToLeft')
  const isLong = LONG_WORD.test(shown)
  if (isLong || root.firstChild) root.classList.toggle('zov-outputText-longWord', isLong)
  const isDate = ARABIC_DATE.test(shown)
  if (isDate || root.firstChild) root.classList.toggle('zov-outputText-arabicDate', isDate)
  // Changing the existing text node is cheaper for the browser than replacing it.
  if (root.firstChild) root.firstChild.nodeValue = shown
  else root.textContent = shown
}

/** Returns the beginning of a text, without splitting a surrogate pair. */
function cut(text: string, length: number): string {
  return text.slice(0, length).replace(/[\ud800-\udbff]$/, '')
}

/** Returns the maximum length of the text, or 0 if it is not limited or has not been loaded yet. */
function getLimit(node: ZovNode): number {
  const truncateAt = readInteger(node.getAttribute('truncateAt'), 0)
  const isLimited = truncateAt > 0 && node.getAttribute('value') !== undefined
  return isLimited ? Math.max(truncateAt, SHORTEST) : 0
}
