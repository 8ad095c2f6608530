import { uuid } from '#base'
import { parse, toText } from '#el'

/** Separates the values of the model from the text of the page document. No value can contain it. */
const MARK = uuid()

/** Returns the expression to evaluate for an `inlineStyle`, whose result `composeStyle` takes. */
export function markStyle(expression: string): string {
  try {
    return parse(expression).markValues(MARK)
  } catch {
    return expression // the error is reported when it is evaluated
  }
}

/**
 * Puts the values of the model into a style. They may come from an untrusted source, so a value within a declaration, as
 * in `color: #{row.colour}`, can neither end it, and cover the whole screen with another one, nor load anything from
 * another server. Whole declarations are left as the application has composed them.
 */
export function composeStyle(marked: unknown): string {
  return toText(marked)
    .split(MARK)
    .reduce((style, part, index) => style + (index % 2 === 1 ? makeSafe(part, style) : part))
}

/** Returns a value in a form that can follow this beginning of a style. */
function makeSafe(value: string, before: string): string {
  if (endsInText(before)) return escapeText(value)
  const startsDeclaration = /(?:^|;)\s*$/.test(before)
  return startsDeclaration ? value : confine(value)
}

/** Whether a style ends within quotes or an address, so that the file name that follows may have any characters. */
function endsInText(style: string): boolean {
  const open = style.replace(/\\.|"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*'/gs, '')
  return /["']|url\([^()]*$/i.test(open)
}

/** Escapes all characters with a meaning, except quotes around the whole. */
function escapeText(value: string): string {
  return CSS.escape(value.replace(/^\s*(["'])(.*)\1\s*$/s, '$2'))
}

/** Finds functions that load an image, except from a `data:` address or a path, and escapes that could hide one. */
const FOREIGN = /\\|(?:image|image-set|src)\(|url\((?!\s*["']?data:)[^()]*(?::|\/\s*\/)/i

const { style: probe } = document.createElement('p')

/** Returns a value if the declaration that it is in ends where the document says so, otherwise an empty text. */
function confine(value: string): string {
  // Addresses with `data:` contain semicolons.
  const confined = value.replaceAll(';', '\\3b ')
  probe.cssText = `--value: ${confined}; --next: 0`
  return probe.length === 2 && !FOREIGN.test(value) ? confined : ''
}
