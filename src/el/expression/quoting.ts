const ESCAPES = new Map([
  ['\b', '\\b'],
  ['\t', '\\t'],
  ['\n', '\\n'],
  ['\f', '\\f'],
  ['\r', '\\r'],
  ["'", "\\'"],
  ['"', '\\"'],
  ['\\', '\\\\'],
])
const CHARACTERS = new Map([...ESCAPES].map(([character, sequence]) => [sequence, character])).set('\\/', '/')

/** Quotes, backslashes, unprintable characters, and a "#" or "$" that would open another expression. */
const UNSAFE =
  /[\\'"\p{Cc}\u00ad\u0600-\u0604\u070f\u17b4\u17b5\u200c-\u200f\u2028-\u202f\u2060-\u206f\ufeff\ufff0-\uffff]|[#$](?=\{)/gu

/** Escapes a text for use between quotes of either kind, so that no value can change the expression around it. */
export function escapeText(text: string): string {
  return text.replace(UNSAFE, character => ESCAPES.get(character) ?? unicodeEscape(character))
}

function unicodeEscape(character: string): string {
  return `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`
}

/** Reverses {@link escapeText}. Calls `illegal` for an unknown escape sequence. */
export function unescapeText(text: string, illegal: (sequence: string, offset: number) => never): string {
  return text.replace(/\\(?:u[\da-f]{4}|.)/gis, (sequence, offset) => {
    if (sequence.length > 2) return String.fromCharCode(Number.parseInt(sequence.slice(2), 16))
    return CHARACTERS.get(sequence) ?? illegal(sequence, offset)
  })
}
