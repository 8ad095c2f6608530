import { parse } from '#el'
import type { ZovNode } from './zov-node.ts'

/**
 * Returns the style that a tag specifies. A value within a declaration, as in `color: #{row.colour}`, may come from an
 * untrusted source, so it cannot end the declaration: otherwise it could cover the whole screen. A style that is bound
 * as a whole is returned unchanged.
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

/** Escapes semicolons instead of removing them, as the `data:` addresses of images contain them. */
function escapeEnds(value: string): string {
  return value.replaceAll(';', '\\3b ')
}
