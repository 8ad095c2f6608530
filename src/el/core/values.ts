import { debugText } from './debug-text.ts'
import { perf } from './perf.ts'

/** Tests the end of a record's ".type"; what is no record counts as tagged "unknown". */
export function isType(value: unknown, typeName: string): boolean {
  const tag = Object(value)['.type'] || 'unknown'
  return String(tag).endsWith(typeName)
}

/** True for our exceptions and for those that the Java layer sends. */
export function isException(value: unknown): boolean {
  return Object(value)['.exception'] === true || isType(value, 'Exception')
}

/** The debug text of a value. It can be long: ask `isLoggable` first. */
export function stringify(value: unknown): string {
  perf.start('tavo.qv.util.stringify')
  try {
    return debugText(value)
  } finally {
    perf.stop('tavo.qv.util.stringify')
  }
}

/** Sorts a list by its texts and drops repeats, in the list itself. */
export function removeDuplicates<T>(list: T): T {
  if (!Array.isArray(list)) return list
  const unique = [...new Set(list)].sort()
  list.splice(0, list.length, ...unique)
  return list
}

/** Turns each ASCII letter by 13 places; twice gives the text back. It hides nothing from who looks closely. */
export function obfuscate(text: string): string {
  return text.replace(/[a-z]/gi, letter => {
    const first = letter <= 'Z' ? 65 : 97
    return String.fromCharCode(((letter.charCodeAt(0) - first + 13) % 26) + first)
  })
}
