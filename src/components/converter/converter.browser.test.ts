import { expect, test, vi } from 'vitest'
import { addVariable, bundles, Framework, level } from '#el'
import { ZovTag } from '#page'
import { createDateTimeConverter } from './convert-date-time.ts'
import { createNumberConverter } from './convert-number.ts'

const tagOf = (name: string, attributes: string, content = '') => {
  const text = `<zov:${name} xmlns:zov="urn:quorix:tavoqv:zov" ${attributes}>${content}</zov:${name}>`
  return new ZovTag(null, new DOMParser().parseFromString(text, 'text/xml').documentElement)
}
const numbers = (attributes: string) => createNumberConverter(tagOf('convertNumber', attributes))
const dates = (attributes: string) => createDateTimeConverter(tagOf('convertDateTime', attributes))

document.body.innerHTML = '<div id="bodyPage"></div>'
const lastMessage = () => [...document.querySelectorAll('.zov-messages-text')].at(-1)!.textContent

const noon = new Date(2024, 2, 5, 12, 30)

test.each([
  ['', 1234.5, '1,234.5'],
  ['', ' 12 ', '12'],
  ['', 'n/a', 'n/a'],
  ['', { '.null': true }, ''],
  ['groupingUsed="false"', 1234, '1234'],
  ['groupingUsed="#{no}"', 1234, '1234'],
  ['integerOnly="true" minFractionDigits="2"', 12, '12'],
  ['type="currency" currencyCode="USD"', 12, '$12.00'],
  ['type="currency" currencyCode="dollars"', 12, '12'],
])('numbers with %s show %o as "%s"', (attributes, value, text) => {
  addVariable('no', false)
  expect(numbers(attributes).getAsString(value)).toBe(text)
})

test.each([
  ['', '3/5/24'],
  ['dateStyle="long"', 'March 5, 2024'],
  ['dateStyle="LONG"', 'Mar 5, 2024'],
  ['type="time"', '12:30 PM'],
  ['type="both" dateStyle="medium" timeStyle="short"', 'Mar 5, 2024 12:30 PM'],
  ['pattern="yyyy/MM" type="time"', '2024/03'],
])('dates with %s are shown as %s', (attributes, text) => {
  const { getAsString } = dates(attributes)
  const record = { '.type': 'java.util.Date', time: noon.getTime() }
  expect([noon, noon.toISOString(), record].map(getAsString)).toEqual([text, text, text])
})

test('shows a value that is not a date as it is', () => {
  const { getAsString } = dates('')
  for (const value of ['Room 12', '2024-02-30', 2024, true]) expect(getAsString(value)).toBe(value)
  expect(getAsString(null)).toBe('')
})

test('shows a year in full only in a text field, and only if two digits would mean another one', () => {
  const field = tagOf('inputText', '', '<zov:convertDateTime/>')
  const { getAsString, getAsObject } = createDateTimeConverter(field.converterTag!)
  const birth = new Date(1926, 1, 28)
  expect([dates('').getAsString(birth), getAsString(birth)]).toEqual(['2/28/26', '2/28/1926'])
  expect([birth, noon].map(date => getAsObject(getAsString(date)))).toEqual([birth, new Date(2024, 2, 5)])
})

test('parses a day as a text if the model had one, so that it is the same day in every time zone', () => {
  const { getAsString, getAsObject } = dates('type="both"')
  getAsString('2024-03-05')
  const texts = ['3/6/24 12:00 AM', '3/6/24 12:30 PM']
  expect(texts.map(text => getAsObject(text))).toEqual(['2024-03-06', new Date(2024, 2, 6, 12, 30)])
  getAsString(noon)
  expect(getAsObject(texts[0])).toEqual(new Date(2024, 2, 6))
})

test('parses an empty text as an empty value, and rejects an invalid one', () => {
  for (const { getAsObject } of [numbers(''), dates('')]) {
    expect([null, '', ' '].map(text => getAsObject(text))).toEqual(['', '', ''])
  }
  expect(numbers('').getAsObject('12x')).toBe(undefined)
  expect(lastMessage()).toMatch('"12x" is not a valid number.')
})

test.each([
  ['secret="true"', false],
  ['secret="#{isPin}"', false],
  ['secret="false"', true],
])('with %s, includes the value in the log and the message: %s', (attribute, isTold) => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.spyOn(Framework, 'level', 'get').mockReturnValue(level.INFO)
  bundles['ZOVInfoBundle'] = { MSG_CONVERTING: 'from {0}', MSG_CONVERTED: 'from {0} to {1}' }
  const field = tagOf('inputText', attribute, '<zov:convertNumber groupingUsed="false"/>')
  expect(createNumberConverter(field.converterTag!).getAsObject('4711')).toBe(4711)
  createNumberConverter(field.converterTag!).getAsObject('4711x')
  const told = [log.mock.calls.join(), lastMessage()]
  vi.restoreAllMocks()
  expect(told[0]).toContain('from')
  expect(told.map(text => text.includes('4711'))).toEqual([isTold, isTold])
})
