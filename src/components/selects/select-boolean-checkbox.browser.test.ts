import { expect, test, vi } from 'vitest'
import '../../styles/zov.css'
import { Form, showSelect } from './test-support.ts'

test.for([
  [true, 'true'],
  ['true', 'true'],
  [1, 'true'],
  ['TRUE', 'false'],
  [2, 'false'],
  [null, 'false'],
])('the value %j is shown as %s, and a tap reports Booleans', async ([value, isOn]) => {
  const form = new Form({ value })
  const root = await showSelect('selectBooleanCheckbox', form, 'text="Large"')
  const box = root.querySelector<HTMLElement>('.checkbox')!
  expect(box.ariaChecked).toBe(isOn)

  root.querySelector<HTMLElement>('.checkbox-text')!.click()
  box.click()
  const oldValue = isOn === 'true'
  await vi.waitFor(() => expect(form.changes).toEqual([{ oldValue, newValue: !oldValue }]))
  expect(box.ariaChecked).toBe(String(!oldValue))
  expect(form.value).toBe(!oldValue)
})

test.for([
  ['text="Large"', 'Size'],
  ['text="Large" simple="true"', 'Large'],
  ['simple="true"', 'Size'],
])('with %s the accessible name is %s', async ([attributes, name]) => {
  const root = await showSelect('selectBooleanCheckbox', new Form({ value: true }), attributes)
  const box = root.querySelector('.checkbox')!
  const label = document.getElementById(box.getAttribute('aria-labelledby')!)
  expect(label?.textContent ?? box.ariaLabel).toBe(name)
})

test.for(['readOnly', 'disabled'])('%s keeps the value', async flag => {
  const form = new Form({ value: true })
  const root = await showSelect('selectBooleanCheckbox', form, `${flag}="true"`)
  const box = root.querySelector<HTMLElement>('.checkbox')!
  box.click()
  expect(box.ariaChecked).toBe('true')
  expect(form.changes).toEqual([])
})

test('in a narrow field, the text is below the label instead of being broken', async () => {
  const attributes = 'text="I agree" inlineStyle="width: 170px"'
  const root = await showSelect('selectBooleanCheckbox', new Form({ value: true }), attributes)
  expect(root.querySelector<HTMLElement>('.checkbox-text')!.offsetHeight).toBeLessThan(50)
})
