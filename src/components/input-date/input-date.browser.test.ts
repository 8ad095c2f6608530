import { expect, test } from 'vitest'
import { removeVariable } from '#el'
import { showPage } from '../../page/test-support.ts'
import '../common-tags/publish.ts'
import './index.ts'

async function showDate(day: unknown) {
  removeVariable('visit')
  const container = await showPage(
    '<zov:inputDate id="visit" label="#{visit.label}" value="#{visit.day}"/>',
    { beans: { visit: { label: 'Visit', day } } },
  )
  const input = () => document.getElementById('visit::input') as HTMLInputElement
  await expect.poll(input).not.toBe(null)
  const writes = () => container.requests.filter(({ method }) => method === 'setValue').length
  return { container, input, writes }
}

test.for([
  ['2013-01-05T12:00:00Z', '2013-01-05'],
  ['20130105T12Z', '2013-01-05'],
  [{ '.type': 'java.util.Date', time: Date.UTC(2013, 0, 5, 12) }, '2013-01-05'],
  ['2013-02-30T12:00:00Z', ''],
  ['Room 12', ''],
  [null, ''],
])('%j shows as %j, and a look at it writes nothing', async ([value, shown]) => {
  const { input, writes } = await showDate(value)
  const before = writes()
  expect(input().value).toBe(shown)
  input().focus()
  input().blur()
  expect(writes()).toBe(before)
})

test('a date that is not sent yet outlasts a new label, but not a new date', async () => {
  const { container, input } = await showDate('2013-01-05T12:00:00Z')
  input().focus()
  input().value = '2013-01-06'
  container.write('#{visit.label}', 'Next visit')
  await expect.poll(() => document.querySelector('label')?.textContent).toBe('Next visit')
  expect([input().value, document.activeElement]).toEqual(['2013-01-06', input()])
  container.write('#{visit.day}', '2014-01-05T12:00:00Z')
  await expect.poll(() => input().value).toBe('2014-01-05')
})
