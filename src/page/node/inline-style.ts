import { parse } from '#el'
import type { ZovNode } from './zov-node.ts'

/**
 * The style that a tag has of its own. A value within a declaration, as in `color: #{row.colour}`, may come from anywhere
 * and does not end it: else it could cover the whole screen. A style that is bound as a whole stays as it is.
 */
export function readInlineStyle(node: ZovNode): string {
  const text = String(node.getAttribute('inlineStyle') ?? '')
  const written = node.getTag().getAttribute('inlineStyle')
  const literals = (text && written && parse(written).getLiterals()) || [text]
  let style = ''
  let rest = text
  for (const literal of literals) {
    const at = Math.max(0, rest.indexOf(literal))
    style += escapeEnds(rest.slice(0, at)) + literal
    rest = rest.slice(at + literal.length)
  }
  return style + escapeEnds(rest)
}

/** Pictures within the page have such addresses: the semicolon is kept, but as a letter. */
function escapeEnds(value: string): string {
  return value.replaceAll(';', '\\3b ')
}
