import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { Container } from '#container'
import { removeVariable } from '#el'
import { showPage } from '../../page/test-support.ts'
import './publish.ts'

/** Shows a field for `#{note.text}`. Its value change events are collected in `heard`. */
async function showField(attributes: string, text: unknown = 'abc') {
  removeVariable('note')
  const heard: unknown[][] = []
  const hear = ({ oldValue, newValue }: any) => heard.push([oldValue, newValue])
  const container: Container = await showPage(
    `
      <zov:inputText id="note" label="Note" value="#{note.text}" valueChangeListener="#{note.hear}" ${attributes}/>
    `,
    { beans: { note: { text, hear } } },
  )
  await expect.poll(() => document.getElementById('note')).not.toBe(null)
  const input = () => document.getElementById('note__inputElement') as HTMLInputElement
  return { container, heard, input, read: () => container.read('#{note.text}') }
}

test.for([
  ['', 'input', 'text'],
  ['inputType="search"', 'input', 'text'],
  ['inputType="email"', 'input', 'email'],
  ['inputType="email" secret="true" rows="3"', 'input', 'password'],
  ['rows="3"', 'textarea', 'textarea'],
  ['rows="1"', 'input', 'text'],
])('a field with %j', async ([attributes, name, type]) => {
  const { input } = await showField(attributes!)
  expect([input().localName, input().type]).toEqual([name, type])
})

test('masks a secret that is read-only', async () => {
  await showField('secret="true" readOnly="true"')
  expect(document.querySelector('.readOnlyLabel')!.textContent).toMatch(/^•+$/)
})

test.for([
  ['', 'Hill Road 5\r\nLeeds\n', 'Hill Road 5 Leeds!'],
  ['secret="true"', 'abc\n', 'abc!'],
])('in one line with %j, only adds blanks between words', async ([attributes, lines, edited]) => {
  const { input, read } = await showField(attributes!, lines)
  input().focus()
  await userEvent.keyboard('{End}!')
  input().blur()
  await expect.poll(read).toBe(edited)
})

test('truncates inserted text that is too long, and keeps what follows it', async () => {
  const { input, read } = await showField('maximumLength="5"')
  input().focus()
  input().setSelectionRange(1, 1)
  document.execCommand('insertText', false, 'XYZ')
  expect(input().value).toBe('aXYbc')
  input().blur()
  await expect.poll(read).toBe('aXYbc')
})

test('limits the number of digits in a number', async () => {
  const { input, read } = await showField('maximumLength="3" inputType="number"', 12)
  input().focus()
  await userEvent.keyboard('{End}34')
  expect(input().value).toBe('123')
  input().blur()
  await expect.poll(read).toBe('123')
})

test('writes and reports an edit only if it changed the text', async () => {
  const { container, heard, input, read } = await showField('')
  const writes = () => container.requests.filter(({ method }) => method === 'setValue').length
  const before = writes()
  input().focus()
  input().blur()
  input().focus()
  await userEvent.keyboard('{End}d{Backspace}')
  input().blur()
  input().select()
  document.execCommand('cut')
  input().blur()
  await expect.poll(read).toBe('')
  await expect.poll(() => heard).toEqual([['abc', '']])
  expect(writes()).toBe(before + 1)
})

test('does not replace a later edit when the model responds to an earlier one', async () => {
  const { container, input, read } = await showField('')
  container.delay = 50
  for (const letter of 'xyz') {
    input().focus()
    await userEvent.keyboard(`{End}${letter}`)
    input().blur()
  }
  const shown = new Set<string>()
  const watch = setInterval(() => shown.add(input().value))
  await expect.poll(read).toBe('abcxyz')
  clearInterval(watch)
  expect([...shown]).toEqual(['abcxyz'])
})

test('drops an edit that failed when a later one has been stored', async () => {
  const { container, input, read } = await showField('')
  container.delay = 500 // longer than typing takes on a busy machine
  container.failNext('setValue')
  for (const letter of 'xy') {
    input().focus()
    await userEvent.keyboard(`{End}${letter}`)
    input().blur()
  }
  await expect.poll(read).toBe('abcxy')
  await expect.poll(() => document.querySelector('.zov-failing')).toBeNull()
  container.write('#{note.text}', 'new')
  await expect.poll(() => input().value).toBe('new')
})

test('keeps and stores what the user is typing when the model changes meanwhile', async () => {
  const { container, input, read } = await showField('hintText="#{note.hint}"')
  input().focus()
  await userEvent.keyboard('x')
  container.write('#{note.text}', 'new')
  container.write('#{note.hint}', 'In words')
  await expect.poll(() => input().placeholder).toBe('In words')
  expect([input().value, document.activeElement]).toEqual(['abcx', input()])
  input().blur()
  await expect.poll(read).toBe('abcx')
})

test('does not clear the model when the browser cannot parse a number', async () => {
  const { container, input, read } = await showField('inputType="number" hintText="#{note.hint}"', 12)
  input().focus()
  await userEvent.keyboard('{End}e')
  container.write('#{note.hint}', 'In metres')
  await expect.poll(() => input().placeholder).toBe('In metres')
  input().blur()
  expect([input().value, read()]).toEqual(['12', 12])

  input().focus()
  await userEvent.keyboard('{End}e')
  input().blur()
  await expect.poll(() => document.querySelector('[role=alertdialog]')?.textContent).toContain('Note: ')
  expect(document.querySelectorAll('.zov-messages-text')).toHaveLength(1)
  expect(read()).toBe(12)
})
