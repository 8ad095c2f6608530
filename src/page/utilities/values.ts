import { level, logInfoResource } from '#el'

export { toText as getTextValue } from '#el'

/** Removes the items `from` to `to` in place and returns the new length. Negative indexes count from the end. */
export function arrayRemove(array: unknown[], from: number, to?: number): number {
  const position = (at: number) => (at < 0 ? array.length + at : at)
  array.splice(position(from), position(to || from) - position(from) + 1)
  return array.length
}

/** Returns the value, or null for an empty one: `undefined`, null or the null marker. */
export function getObjectValue<T>(value: T): T | null {
  if (value === null || value === undefined) return null
  if (typeof value !== 'object' || !('.null' in value)) return value
  logInfoResource('ZOVInfoBundle', level.INFO, 'getObjectValue', 'MSG_UNHANDLED_NULL')
  return value['.null'] === true ? null : value
}

export function isFiniteNumber(value: unknown): boolean {
  return !Number.isNaN(Number.parseFloat(String(value))) && Number.isFinite(Number(value))
}

/** Returns the integer that a value begins with. */
export function readInteger(value: unknown, otherwise: number): number {
  const number = Number.parseInt(String(value), 10)
  return Number.isNaN(number) ? otherwise : number
}

/** Returns the value if it is one of the choices, otherwise the first choice. */
export function readChoice<Choice extends string>(value: unknown, ...choices: [Choice, ...Choice[]]): Choice {
  return choices.find(choice => choice === value) ?? choices[0]
}

/** Replaces a secret value on screen and in logs. */
export const SECRET = '••••••••'
