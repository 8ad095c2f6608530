/**
 * The numbers of the capture groups of {@link PATTERN}. Months, days, minutes and seconds have two groups each, one for
 * the notation with separators and one for the notation without.
 */
export const constants = {
  YEAR: 1,
  MONTH: 2,
  DAY: 3,
  MONTH_HYPHEN: 4,
  DAY_HYPHEN: 5,
  HOURS: 6,
  MINUTES: 7,
  SECONDS: 8,
  MINUTES_COLON: 9,
  SECONDS_COLON: 10,
  FRACTION: 11,
  ZULU: 12,
  TZ_PLUS: 13,
  TZ_HOURS: 14,
  TZ_MINUTES: 15,
}

const DATE = String.raw`(\d{4})(?:(\d\d)(\d\d)|-(\d\d)(?:-(\d\d))?)?`
const TIME = String.raw`T(\d\d)(?::(\d\d)(?::(\d\d))?|(\d\d)(\d\d)?)?(?:[.,](\d+))?`
const ZONE = String.raw`(?:(Z)|([+-])(\d\d)(?::?(\d\d))?)?`
const PATTERN = new RegExp(`^${DATE}(?:${TIME}${ZONE})?$`)

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE

/** Returns the time of a date text in milliseconds: as the web view reads it, else as ISO 8601, else NaN. */
export function parseDate(text: string): number {
  const instant = Date.parse(text)
  return Number.isNaN(instant) ? parseIsoDate(text) : instant
}

/** Parses an ISO 8601 text. A time without a zone is in UTC, and numbers out of range carry over to the next unit. */
export function parseIsoDate(text: string): number {
  const groups = PATTERN.exec(text)
  if (!groups) return Number.NaN
  const read = (...numbers: number[]) => numbers.map(number => groups[number]).find(Boolean)
  const month = Number(read(constants.MONTH, constants.MONTH_HYPHEN) ?? 1)
  const day = Number(read(constants.DAY, constants.DAY_HYPHEN) ?? 1)
  const hours = Number(read(constants.HOURS) ?? 0)
  const minutes = read(constants.MINUTES, constants.MINUTES_COLON)
  const seconds = read(constants.SECONDS, constants.SECONDS_COLON)
  const instant = new Date(0)
  instant.setUTCFullYear(Number(groups[constants.YEAR]), month - 1, day)
  instant.setUTCHours(hours, Number(minutes ?? 0), Number(seconds ?? 0))

  const smallestUnit = seconds ? SECOND : minutes ? MINUTE : HOUR
  const fraction = Math.round(Number(`0.${read(constants.FRACTION) ?? 0}`) * smallestUnit)
  const offset =
    Number(read(constants.TZ_HOURS) ?? 0) * HOUR + Number(read(constants.TZ_MINUTES) ?? 0) * MINUTE
  return instant.getTime() + fraction - (groups[constants.TZ_PLUS] === '-' ? -offset : offset)
}
