import { parse } from '#el'
import type { ZovNode } from './zov-node.ts'

/**
 * Returns the style that a tag specifies. A value within a declaration, as in `color: #{row.colour}`, may come from an
 * untrusted source. So it can neither end the declaration, and cover the whole screen with another one, nor load
 * anything from another server. A style that is bound as a whole is returned unchanged, as the application creates it.
 */
export function readInlineStyle(node: ZovNode): string {
  const text = String(node.getAttribute('inlineStyle') ?? '')
  const written = node.getTag().getAttribute('inlineStyle')
  if (!text || !written) return text
  const lengthOf = (form: string[]) => form.join('').length
  // Several forms may fit, since a value can be anything. The one with the most literal text leaves it the least room.
  const forms = parse(written)
    .getForms()
    .sort((one, other) => lengthOf(other) - lengthOf(one))
  for (const form of forms) {
    const values = lengthOf(form) > 0 ? findValues(text, form) : undefined
    if (values)
      return form.map((literal, index) => literal + confineWithin(literal, values[index], index)).join('')
  }
  return text
}

/** A value that follows a semicolon, or starts the style, consists of whole declarations by the application. */
function confineWithin(literal: string, value = '', index: number): string {
  return /;\s*$/.test(literal) || (index === 0 && !literal.trim()) ? value : confine(value)
}

/** Returns the values between the literal texts of a form, or undefined if the text does not have this form. */
function findValues(text: string, [first = '', ...others]: string[]): string[] | undefined {
  const last = others.pop()
  if (last === undefined) return text === first ? [] : undefined
  const end = text.length - last.length
  if (!text.startsWith(first) || !text.endsWith(last) || end < first.length) return undefined
  const values: string[] = []
  let start = first.length
  for (const literal of others) {
    const at = text.indexOf(literal, start)
    if (at < 0 || at + literal.length > end) return undefined
    values.push(text.slice(start, at))
    start = at + literal.length
  }
  return [...values, text.slice(start, end)]
}

/**
 * Functions that load an image, except `url` with a `data:` address or the path of a file in the package. Such a path
 * begins with a name that has no colon. Anything else may lead to another server.
 */
const FOREIGN =
  /(?:image(?:-set)?|src)\(|url\((?!\s*["']?(?:data:|\/?[^\s\p{Cc}/\\:"')][^:/?#"')]*[/?#"')]))/giu

/** Escapes semicolons instead of removing them, as the `data:` addresses of images contain them. */
function confine(value: string): string {
  return value
    .replaceAll('\\', '\\5c ')
    .replaceAll(';', '\\3b ')
    .replace(FOREIGN, call => call.replace('(', '\\28 '))
}
