/** Returns the date that many days from today, at a full hour, in the format of date fields. */
export function daysFromNow(days: number, hour = 0): string {
  const date = new Date()
  date.setDate(date.getDate() + days)
  date.setHours(hour, 0, 0, 0)
  return date.toISOString()
}
