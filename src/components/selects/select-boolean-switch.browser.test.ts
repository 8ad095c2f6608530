import { expect, test, vi } from 'vitest'
import { Form, showSelect } from './test-support.ts'

test('a tap anywhere on the switch toggles it, and a change does not take its focus away', async () => {
  const form = new Form({ value: 'true' })
  const root = await showSelect('selectBooleanSwitch', form)
  const button = root.querySelector<HTMLElement>('.switch-button')!
  button.focus()
  root.querySelector<HTMLElement>('.label-off')!.click()
  expect(button.ariaChecked).toBe('false')
  expect(root.classList).toContain('off')
  await vi.waitFor(() => expect(form.value).toBe(false))

  button.click()
  await vi.waitFor(() => expect(form.value).toBe(true))
  expect(button.ariaChecked).toBe('true')
  expect(document.activeElement).toBe(button)
})

test.for([
  [true, 'Yes'],
  [false, 'OFF'],
])('a read-only switch that is %s says %s', async ([value, text]) => {
  const root = await showSelect('selectBooleanSwitch', new Form({ value }), 'onLabel="Yes" readOnly="true"')
  expect(root.querySelector('.field-value')!.textContent).toBe(text)
})
