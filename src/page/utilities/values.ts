import { level, logInfoResource } from '#el'

export { toText as getTextValue } from '#el'

/** Removes `from` to `to` in place and answers the new length; negative positions count from the end. */
export function arrayRemove(array: unknown[], from: number, to?: number): number {
  const position = (at: number) => (at < 0 ? array.length + at : at)
  array.splice(position(from), position(to || from) - position(from) + 1)
  return array.length
}

/** The value, or null for what stands for an empty one: absent, null and the null marker. */
export function getObjectValue<T>(value: T): T | null {
  if (value === null || value === undefined) return null
  if (typeof value !== 'object' || !('.null' in value)) return value
  logInfoResource('ZOVInfoBundle', level.INFO, 'getObjectValue', 'MSG_UNHANDLED_NULL')
  return value['.null'] === true ? null : value
}

export function isFiniteNumber(value: unknown): boolean {
  return !Number.isNaN(Number.parseFloat(String(value))) && Number.isFinite(Number(value))
}

/** The whole number that a value begins with. */
export function readInteger(value: unknown, otherwise: number): number {
  const number = Number.parseInt(String(value), 10)
  return Number.isNaN(number) ? otherwise : number
}

/** One of the values that an attribute knows; the first of them for any other value. */
export function readChoice<Choice extends string>(value: unknown, ...choices: [Choice, ...Choice[]]): Choice {
  return choices.find(choice => choice === value) ?? choices[0]
}

/** What others see of a secret. */
export const SECRET = '••••••••'
