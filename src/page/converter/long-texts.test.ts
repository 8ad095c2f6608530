import { beforeEach, expect, test, vi } from 'vitest'
import { parse, readDate } from '#el'
import { DateTimeConverter } from './date-time-converter.ts'
import { NumberConverter } from './number-converter.ts'

beforeEach(() => void vi.spyOn(console, 'log').mockImplementation(() => {}))

test.each<[name: string, read: (text: string) => unknown]>([
  ['expressions', text => parse(`#{${text}}`)],
  ['dates', readDate],
  ['written dates', text => new DateTimeConverter('EEEE, d MMMM yyyy HH:mm', 'en').getAsObject(text)],
  ['written numbers', text => new NumberConverter({ type: 'currency' }, 'en').getAsObject(text)],
])('reads %s quickly, even when the text has 100 kB', (_name, read) => {
  const pieces = ['(', '[', '"(', '1', '1,', '1 ', '.', '-', ' ', 'a.', '1+', '!', '1?', '#{', 'Monday, ']
  const slow = pieces.filter(piece => {
    // On a busy machine, others take most of the time.
    const start = process.cpuUsage()
    for (const end of ['', '1 1']) {
      try {
        read(piece.repeat(100_000 / piece.length) + end)
      } catch {
        // Most of these texts are invalid.
      }
    }
    return process.cpuUsage(start).user > 1_000_000
  })
  expect(slow).toEqual([])
})
