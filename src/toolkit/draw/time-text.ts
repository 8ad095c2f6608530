import { pageLanguage, timeFormat } from './language.ts'

/** The parts of a time that a text can have. `clock` stands for hours, minutes and seconds. */
export type TimeField = 'day' | 'month' | 'year' | 'clock'

const FORMATS: Record<TimeField, Intl.DateTimeFormatOptions> = {
  day: { day: 'numeric' },
  month: { month: 'short' },
  year: { year: 'numeric' },
  clock: { hour: '2-digit', minute: '2-digit', second: '2-digit', hourCycle: 'h23' },
}

/** Formats the times of drawings, in the language of the page and the time zone of the device. */
export const KroTimeText = {
  /**
   * Returns a text such as "01 Dec 2026 09:05:00", or only the given fields of it, in that order. The text is empty if
   * a number was too large for a time.
   */
  write(time: Date, fields: readonly TimeField[]): string {
    // A format keeps the time zone in which it was created, but that of the device can change. So formats use UTC, and
    // the local time is copied part by part: around 1900, some zones had offsets with seconds, which scripts cannot read.
    const local = new Date(0)
    local.setUTCFullYear(time.getFullYear(), time.getMonth(), time.getDate())
    local.setUTCHours(time.getHours(), time.getMinutes(), time.getSeconds())
    if (Number.isNaN(local.getTime())) return ''
    const date = fields.filter(field => field !== 'clock')
    // The order in English dates depends on the country. With the day first, everyone reads them the same way.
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
