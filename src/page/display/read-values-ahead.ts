import { flushGetValueBatchRequest, getLocalValue, isCall, startGetValueBatchRequest, textOfTerm } from '#el'
import type { ZovTag } from '../document/zov-tag.ts'

/**
 * Requests the values that a page is certain to read when its nodes are created, all in one request. Values that cannot
 * be read are requested again at that point, and reported.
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
    // Methods may have side effects, so they are called only when the page needs the result.
    const isSure = !isCall(name) && (!mayBeHidden || term.attribute === 'rendered')
    if (isSure) getLocalValue(`#{${name}}`)
  }
  // Lists, popups and similar components decide themselves when to read their contents.
  if (!mayBeHidden && !tag.getTypeHandler()?.createChildrenNodes) tag.getChildren().forEach(readFrom)
}
