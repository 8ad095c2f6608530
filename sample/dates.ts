/** That many days from today, at the full hour, as the pages' date fields read it. */
export function daysFromNow(days: number, hour = 0): string {
  const date = new Date()
  date.setDate(date.getDate() + days)
  date.setHours(hour, 0, 0, 0)
  return date.toISOString()
}
