/** The number with zeros in front. */
export function addPadding(number: number, length: number): string {
  return String(number).padStart(length, '0')
}

/** The local calendar date as the browser's date fields write it: `2013-01-05`. */
export function extractDateFromDateObject(date: Date): string {
  return [
    addPadding(date.getFullYear(), 4),
    addPadding(date.getMonth() + 1, 2),
    addPadding(date.getDate(), 2),
  ].join('-')
}

/** The local time of day as the browser's time fields write it: `09:05:03.007`. */
export function extractTimeFromDateObject(date: Date): string {
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds()]
    .map(part => addPadding(part, 2))
    .join(':')
  return `${clock}.${addPadding(date.getMilliseconds(), 3)}`
}

/** Moves a date to another calendar date and keeps its time of day. */
export function updateDate(date: Date, text: string | null | undefined): void {
  const [, year, month, day] = /^(\d{4,})-(\d+)-(\d+)$/.exec(text ?? '') ?? []
  // All three at once: a 31 January must not pass through 31 February on its way.
  if (year && text!.length >= 10) date.setFullYear(Number(year), Number(month) - 1, Number(day))
}

/** Sets hours and minutes; seconds and milliseconds stay. */
export function updateTime(date: Date, text: string | null | undefined): void {
  const [, hours, minutes] = /^(\d\d).(\d\d)/.exec(text ?? '') ?? []
  if (hours) date.setHours(Number(hours), Number(minutes))
}
