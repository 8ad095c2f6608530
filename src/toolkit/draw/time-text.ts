import { pageLanguage } from './page-language.ts'

/** What a text tells of a time. The clock tells hours, minutes and seconds. */
export type TimeField = 'day' | 'month' | 'year' | 'clock'

/** How drawings write times: in the language of the page, by the clock and the calendar of the device. */
export const KroTimeText = {
  /** Such as "01 Dec 2026 09:05:00", or what the fields leave of it. They come in this order. Numbers can be larger than any time. */
  write(time: Date, fields: readonly TimeField[]): string {
    if (Number.isNaN(time.getTime())) return ''
    const language = pageLanguage()
    const date = fields.filter(field => field !== 'clock')
    // The order of an English date depends on the country. With the day first, all read it the same way.
    const parts = /^en\b/.test(language) ? date.map(field => [field]) : [date]
    return [...parts, fields.filter(field => field === 'clock')]
      .filter(part => part.length)
      .map(part => formatOf(language, part).format(time).padStart(2, '0'))
      .join(' ')
  },
}

const FORMATS: Record<TimeField, Intl.DateTimeFormatOptions> = {
  day: { day: 'numeric' },
  month: { month: 'short' },
  year: { year: 'numeric' },
  clock: { hour: '2-digit', minute: '2-digit', second: '2-digit', hourCycle: 'h23' },
}

/** To make a format takes longer than to write many times with it. */
const formats = new Map<string, Intl.DateTimeFormat>()

function formatOf(language: string, fields: readonly TimeField[]): Intl.DateTimeFormat {
  const key = `${language} ${fields}`
  let format = formats.get(key)
  if (!format) {
    const options = fields.map(field => FORMATS[field])
    format = new Intl.DateTimeFormat(language, Object.assign({ calendar: 'gregory' }, ...options))
    formats.set(key, format)
  }
  return format
}
