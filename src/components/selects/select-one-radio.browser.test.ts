import { expect, test, vi } from 'vitest'
import { Form, showSelect } from './test-support.ts'

const items = { Small: 1, Medium: 2, Large: 3 }

const findChecked = (root: HTMLElement) =>
  [...root.querySelectorAll('[aria-checked=true]')].map(item => item.textContent)

test('a text selects the item with that number, and a tap reports a number', async () => {
  const form = new Form({ value: '2', items })
  const root = await showSelect('selectOneRadio', form)
  expect(findChecked(root)).toEqual(['Medium'])
  root.querySelectorAll<HTMLElement>('[role=radio]')[2]!.click()
  expect(findChecked(root)).toEqual(['Large'])
  await vi.waitFor(() => expect(form.changes).toEqual([{ oldValue: 2, newValue: 3 }]))
  expect(form.value).toBe(3)
})

test('a Boolean selects the item written as 1 or 0, and a tap reports a Boolean', async () => {
  const form = new Form({ value: true })
  const content = '<zov:selectItem label="No" value="0"/><zov:selectItem label="Yes" value="1"/>'
  const root = await showSelect('selectOneRadio', form, '', content)
  expect(findChecked(root)).toEqual(['Yes'])
  root.querySelector<HTMLElement>('[role=radio]')!.click()
  expect(findChecked(root)).toEqual(['No'])
  await vi.waitFor(() => expect(form.value).toBe(false))
})

test('a number selects the item that is written with zeros, also after a tap', async () => {
  const form = new Form({ value: 1 })
  const content = '<zov:selectItem label="January" value="01"/><zov:selectItem label="February" value="02"/>'
  const root = await showSelect('selectOneRadio', form, '', content)
  expect(findChecked(root)).toEqual(['January'])
  root.querySelectorAll<HTMLElement>('[role=radio]')[1]!.click()
  await vi.waitFor(() => expect(form.value).toBe(2))
  form.container!.change(() => {})
  expect(findChecked(root)).toEqual(['February'])
})

test('of the items "1" and "01", a number selects only the one written like it', async () => {
  const content = '<zov:selectItem label="Local" value="1"/><zov:selectItem label="Abroad" value="01"/>'
  const root = await showSelect('selectOneRadio', new Form({ value: 1 }), '', content)
  expect(findChecked(root)).toEqual(['Local'])
})

test('an item without a value is chosen while the model has none', async () => {
  const form = new Form({ value: null, items: { None: null, Small: 1 } })
  const root = await showSelect('selectOneRadio', form)
  expect(findChecked(root)).toEqual(['None'])
})

test('zero does not select the item that clears the value', async () => {
  const form = new Form({ value: 0, items: { Zero: 0, None: '' } })
  expect(findChecked(await showSelect('selectOneRadio', form))).toEqual(['Zero'])
})

test('if it is read-only, it only shows the label', async () => {
  const root = await showSelect('selectOneRadio', new Form({ value: 2, items }), 'readOnly="true"')
  expect(root.querySelector('.readOnlyLabel')!.textContent).toBe('Medium')
})

test('if it is disabled, it cannot be tapped or focused', async () => {
  const form = new Form({ value: 2, items })
  const root = await showSelect('selectOneRadio', form, 'disabled="true"')
  root.querySelector<HTMLElement>('[role=radio]')!.click()
  expect(findChecked(root)).toEqual(['Medium'])
  expect(root.querySelector('[tabindex]')).toBeNull()
})
