/** Pads a number with leading zeros. */
export function addPadding(number: number, length: number): string {
  return String(number).padStart(length, '0')
}

/** Returns the local calendar date in the format of the browser's date fields: `2013-01-05`. */
export function extractDateFromDateObject(date: Date): string {
  return [
    addPadding(date.getFullYear(), 4),
    addPadding(date.getMonth() + 1, 2),
    addPadding(date.getDate(), 2),
  ].join('-')
}

/** Returns the local time of day in the format of the browser's time fields: `09:05:03.007`. */
export function extractTimeFromDateObject(date: Date): string {
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds()]
    .map(part => addPadding(part, 2))
    .join(':')
  return `${clock}.${addPadding(date.getMilliseconds(), 3)}`
}

/** Changes the calendar date and keeps the time of day. */
export function updateDate(date: Date, text: string | null | undefined): void {
  const [, year, month, day] = /^(\d{4,})-(\d+)-(\d+)$/.exec(text ?? '') ?? []
  // Sets all three at once, as 31 January must not become 31 February in between.
  if (year && text!.length >= 10) date.setFullYear(Number(year), Number(month) - 1, Number(day))
}

/** Sets hours and minutes, and keeps seconds and milliseconds. */
export function updateTime(date: Date, text: string | null | undefined): void {
  const [, hours, minutes] = /^(\d\d).(\d\d)/.exec(text ?? '') ?? []
  if (hours) date.setHours(Number(hours), Number(minutes))
}
