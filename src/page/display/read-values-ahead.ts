import { flushGetValueBatchRequest, getLocalValue, isCall, startGetValueBatchRequest, textOfTerm } from '#el'
import type { ZovTag } from '../document/zov-tag.ts'

/**
 * Asks for the values that a page is sure to read when its nodes are made, in one request. What cannot be had is asked for
 * again then, and told of.
 */
export function readValuesAhead(page: ZovTag): void {
  startGetValueBatchRequest()
  try {
    readFrom(page)
  } finally {
    flushGetValueBatchRequest()
  }
}

function readFrom(tag: ZovTag): void {
  if (tag.getLiteral('rendered') === false) return
  const mayBeHidden = tag.evaluated.has('rendered')
  for (const term of tag.findTerms()) {
    const name = textOfTerm(term)
    // Methods do something: they are called when the page needs the answer.
    const isSure = !isCall(name) && (!mayBeHidden || term.attribute === 'rendered')
    if (isSure) getLocalValue(`#{${name}}`)
  }
  // Lists, popups and the like know themselves when they need what is in them.
  if (!mayBeHidden && !tag.getTypeHandler()?.createChildrenNodes) tag.getChildren().forEach(readFrom)
}
