import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { removeVariable } from '#el'
import { showPage } from '../../page/test-support.ts'
import '../common-tags/publish.ts'
import { toFieldText } from './date-value.ts'
import './index.ts'

async function showDate(day: unknown, kind = 'date') {
  removeVariable('visit')
  const container = await showPage(
    `<zov:inputDate id="visit" label="#{visit.label}" showRequired="#{visit.isDue}" value="#{visit.day}"
      inputType="${kind}"/>`,
    { beans: { visit: { label: 'Visit', isDue: false, day } } },
  )
  const input = () => document.getElementById('visit::input') as HTMLInputElement
  await expect.poll(input).not.toBe(null)
  const writes = () => container.requests.filter(({ method }) => method === 'setValue').length
  return { container, input, writes }
}

async function closeMessage() {
  const findButton = () => document.querySelector<HTMLElement>('.zov-messages-btn')
  await expect.poll(findButton).not.toBe(null)
  findButton()!.click()
}

test.for([
  ['2013-01-05T12:00:00Z', '2013-01-05'],
  ['20130105T12Z', '2013-01-05'],
  [{ '.type': 'java.util.Date', time: Date.UTC(2013, 0, 5, 12) }, '2013-01-05'],
  // Java's 1 January of the year 1, which other systems use as a placeholder
  [{ '.type': 'java.util.Date', time: -62_135_769_600_000 }, ''],
  ['2013-02-30T12:00:00Z', ''],
  ['Room 12', ''],
  [null, ''],
])('%j is shown as %j, and focusing the field writes nothing', async ([value, shown]) => {
  const { input, writes } = await showDate(value)
  const before = writes()
  expect(input().value).toBe(shown)
  input().focus()
  input().blur()
  expect(writes()).toBe(before)
})

test('keeps the date that the user is entering while the model changes the field and its value', async () => {
  const { container, input } = await showDate('2013-01-05T12:00:00Z')
  input().focus()
  container.write('#{visit.day}', '2013-03-05T12:00:00Z')
  await expect.poll(() => input().value).toBe('2013-03-05')
  input().value = '2013-01-06'
  container.write('#{visit.label}', 'Next visit')
  await expect.poll(() => document.querySelector('label')?.textContent).toBe('Next visit')
  container.change(() => {
    container.write('#{visit.day}', '2014-01-05T12:00:00Z')
    container.write('#{visit.isDue}', true)
  })
  await expect.poll(() => document.querySelector('.required')).not.toBe(null)
  container.write('#{visit.day}', '2014-02-05T12:00:00Z')
  await expect.poll(() => input().defaultValue).toBe('2014-02-05')
  expect([input().value, document.activeElement]).toEqual(['2013-01-06', input()])
  input().blur()
  await expect.poll(() => container.read('#{visit.day}')).toBe('2013-01-06T12:00:00.000Z')
  container.write('#{visit.day}', '2014-01-05T12:00:00Z')
  await expect.poll(() => input().value).toBe('2014-01-05')
})

test('a date that could not be stored does not stay there for the next record', async () => {
  const { container, input } = await showDate('2013-01-05T12:00:00Z')
  container.failNext('setValue', new Error('This visit is over.'))
  input().focus()
  input().value = '2013-01-06'
  input().blur()
  await closeMessage()
  await expect.poll(() => document.activeElement).toBe(input())
  container.write('#{visit.day}', '2014-01-05T12:00:00Z')
  await expect.poll(() => input().value).toBe('2014-01-05')
})

test.for(['in an empty field', 'after a message'])(
  'the user can complete a date %s even if the model has one by then',
  async when => {
    const { container, input } = await showDate(null)
    input().focus()
    await userEvent.keyboard('02')
    if (when === 'after a message') {
      input().blur()
      await closeMessage()
      await expect.poll(() => document.activeElement).toBe(input())
      await userEvent.keyboard('02')
    }
    container.write('#{visit.day}', '2013-01-05T12:00:00Z')
    await expect.poll(() => input().defaultValue).toBe('2013-01-05')
    await userEvent.keyboard('062014')
    input().blur()
    await expect.poll(() => container.read('#{visit.day}')).toBe('2014-02-06T12:00:00.000Z')
  },
)

test.for(['date', 'time', 'datetime'] as const)(
  'a %s that arrives late replaces the current one, which iPhones enter when the user taps an empty field',
  async kind => {
    const { container, input } = await showDate(null, kind)
    input().focus()
    input().value = toFieldText(new Date(), kind)
    container.write('#{visit.day}', '2013-01-05T12:00:00Z')
    await expect.poll(() => input().defaultValue).not.toBe('')
    expect(input().value).toBe(input().defaultValue)
  },
)

test('does not clear the model when the field is re-rendered with an incomplete date', async () => {
  const { container, input, writes } = await showDate('2013-01-05T12:00:00Z')
  const before = writes()
  input().focus()
  await userEvent.keyboard('{Delete}')
  expect(input().value).toBe('')
  container.write('#{visit.isDue}', true)
  await expect.poll(() => document.querySelector('.required')).not.toBe(null)
  input().blur()
  expect([input().value, writes()]).toEqual(['2013-01-05', before])
})

test('does not interrupt the user when the model responds late to the previous date', async () => {
  const { container, input } = await showDate('2013-01-05T12:00:00Z')
  container.delay = 100
  input().focus()
  await userEvent.keyboard('02')
  input().blur()
  input().focus()
  await userEvent.keyboard('1')
  await expect.poll(() => container.read('#{visit.day}')).toMatch('2013-02-05')
  await new Promise(resolve => setTimeout(resolve, 300)) // the response needs its time, too
  await userEvent.keyboard('2')
  expect(input().value).toBe('2013-12-05')
})

test('the time can be typed right after the year', async () => {
  const { container, input } = await showDate('2013-01-05T12:00:00Z', 'datetime')
  input().focus()
  await userEvent.keyboard('020620140130PM')
  input().blur()
  await expect.poll(() => container.read('#{visit.day}')).toMatch('2014-02-06T13:30')
  expect(input().value).toBe('2014-02-06T13:30')
})

test('keeps the year 1 of a placeholder when the user enters a time', async () => {
  const { container, input } = await showDate('0001-01-01T12:00:00Z', 'datetime')
  await userEvent.fill(input(), '0001-01-01T08:30')
  input().blur()
  await expect.poll(() => container.read('#{visit.day}')).toMatch('0001-01-01T08:30')
})

test('a date entered into an empty field has no seconds, which a time field would show', async () => {
  const { container, input } = await showDate(null)
  await userEvent.fill(input(), '2014-02-06')
  input().blur()
  await expect.poll(() => container.read('#{visit.day}')).toMatch(/^2014-02-06T..:..:00\.000Z$/)
})
