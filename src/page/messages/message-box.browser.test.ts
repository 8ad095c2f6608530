import { beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { ConverterException } from '../converter/converter-exception.ts'
import { finger } from '../gestures/test-support.ts'
import { addMessage, errorHandlerImpl } from './index.ts'

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
const texts = (selector: string) =>
  // biome-ignore lint/performance/useDomNodeTextContent: only innerText has the line break between summary and detail
  Array.from(document.querySelectorAll<HTMLElement>(selector), element => element.innerText)

beforeEach(() => {
  find('.zov-messages-btn')?.click()
  document.body.innerHTML = `
    <div id="bodyPage"><div class="zov-view-container"><input id="name"><button id="save">Save</button></div></div>`
})

test('the header names the highest severity, and the messages keep their order', () => {
  addMessage('info', 'Saved')
  expect(texts('[role=heading]')).toEqual(['Info'])
  addMessage('warning', '<b>Late</b>', 'Tomorrow')
  addMessage('ERROR', 'No customer', '')
  addMessage('confirmation', 'Sure?')
  expect(texts('[role=heading]')).toEqual(['Error'])
  expect(texts('.zov-messages-text')).toEqual(['Saved', '<b>Late</b>\nTomorrow', 'No customer', 'Sure?'])
  expect(texts('.zov-messages-first')).toEqual(['Saved'])
  expect(texts('.zov-messages-last')).toEqual(['Sure?'])
  expect(texts('.zov-messages-text-error')).toEqual(['No customer'])
})

const VALIDATION = 'quorix.tavoqv.framework.exception.ValidationException'

test.each([
  [new ConverterException('No date', 'warning'), 'Warning', ['No date']],
  [new TypeError('Broken'), 'Error', ['Broken']],
  [{ '.type': VALIDATION, severity: 'FATAL', message: 'Refused' }, 'Fatal', ['Refused']],
  [
    {
      '.type': VALIDATION.replace('Validation', 'BatchValidation'),
      batch: [
        { severity: 'WARNING', message: 'Dear' },
        { severity: 'INFO', message: 'Big' },
      ],
    },
    'Warning',
    ['Dear', 'Big'],
  ],
  ['No connection', 'Error', ['No connection']],
  [undefined, 'Error', ['This action is not possible right now.']],
  [{ severity: 'FATAL', message: null }, 'Fatal', ['This action is not possible right now.']],
])('an error is shown with its severity: %o', (error, header, messages) => {
  errorHandlerImpl(null, error)
  expect([texts('[role=heading]'), texts('.zov-messages-text')]).toEqual([[header], messages])
})

test('the same failure of several requests is shown once, but every refused value is', () => {
  for (const message of ['Signed out', 'Signed out']) errorHandlerImpl(null, { message })
  for (const message of ['Too long', 'Too long']) errorHandlerImpl(null, { '.type': VALIDATION, message })
  expect(texts('.zov-messages-text')).toEqual(['Signed out', 'Too long', 'Too long'])
})

test('while the box is open, nothing else can be reached, not even a picker', async () => {
  const picker = document.createElement('dialog')
  picker.innerHTML = '<button>Set</button>'
  find('.zov-view-container').append(picker)
  picker.showModal()
  addMessage('error', 'No connection')
  expect(document.activeElement).toBe(find('.zov-messages-btn'))
  expect(find('.zov-view-container').ariaHidden).toBe('true')
  await userEvent.keyboard('{Escape}')
  await userEvent.keyboard('{Escape}')
  expect(texts('.zov-messages-text')).toEqual(['No connection'])
  await finger.tap(find('.zov-messages-btn'))
  await vi.waitFor(() => expect(find('.messageBox')).toBeNull())
  expect(find('.zov-view-container').ariaHidden).toBe('false')
})

test('restores the focus when the box is closed by key, but not when it is closed by touch', async () => {
  for (const [close, focused] of [
    [() => userEvent.keyboard('{Enter}'), '#name'],
    [() => finger.tap(find('.zov-messages-btn')), 'body'],
  ] as const) {
    find('#name').focus()
    addMessage('error', 'No amount')
    await close()
    expect(document.activeElement).toBe(find(focused))
  }
})
