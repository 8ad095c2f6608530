import { pageLanguage, timeFormat } from './language.ts'

/** What a text tells of a time. The clock tells hours, minutes and seconds. */
export type TimeField = 'day' | 'month' | 'year' | 'clock'

const FORMATS: Record<TimeField, Intl.DateTimeFormatOptions> = {
  day: { day: 'numeric' },
  month: { month: 'short' },
  year: { year: 'numeric' },
  clock: { hour: '2-digit', minute: '2-digit', second: '2-digit', hourCycle: 'h23' },
}

/** How drawings write times: in the language of the page, by the clock and the calendar of the device. */
export const KroTimeText = {
  /**
   * Such as "01 Dec 2026 09:05:00", or what the fields leave of it, which come in this order. Numbers can be larger than any
   * time.
   */
  write(time: Date, fields: readonly TimeField[]): string {
    if (Number.isNaN(time.getTime())) return ''
    // A format stays in the time zone in which it was made, and the device may travel.
    const local = time.getTime() - time.getTimezoneOffset() * 60_000
    const date = fields.filter(field => field !== 'clock')
    // The order of an English date depends on the country. With the day first, all read it the same way.
    const parts = /^en\b/.test(pageLanguage()) ? date.map(field => [field]) : [date]
    return [...parts, fields.filter(field => field === 'clock')]
      .filter(part => part.length)
      .map(part => {
        const common = { calendar: 'gregory', timeZone: 'UTC' }
        const options = Object.assign(common, ...part.map(field => FORMATS[field]))
        return timeFormat(options).format(local).padStart(2, '0')
      })
      .join(' ')
  },
}
