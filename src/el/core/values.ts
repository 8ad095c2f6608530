import { debugText } from './debug-text.ts'
import { perf } from './perf.ts'

/** Whether the ".type" of a record ends with a name. Values without a ".type" count as "unknown". */
export function isType(value: unknown, typeName: string): boolean {
  const tag = Object(value)['.type'] || 'unknown'
  return String(tag).endsWith(typeName)
}

/** Whether a value is an exception, either the framework's own or one from the Java layer. */
export function isException(value: unknown): boolean {
  return Object(value)['.exception'] === true || isType(value, 'Exception')
}

/** Returns the debug text of a value. It can be long, so check `isLoggable` first. */
export function stringify(value: unknown): string {
  perf.start('tavo.qv.util.stringify')
  try {
    return debugText(value)
  } finally {
    perf.stop('tavo.qv.util.stringify')
  }
}

/** Removes duplicates from a list and sorts it as text, in place. */
export function removeDuplicates<T>(list: T): T {
  if (!Array.isArray(list)) return list
  const unique = [...new Set(list)].sort()
  list.splice(0, list.length, ...unique)
  return list
}

/** Rotates each ASCII letter by 13 places. Doing it twice restores the text. This is not encryption. */
export function obfuscate(text: string): string {
  return text.replace(/[a-z]/gi, letter => {
    const first = letter <= 'Z' ? 65 : 97
    return String.fromCharCode(((letter.charCodeAt(0) - first + 13) % 26) + first)
  })
}
