import { expect, test, vi } from 'vitest'
import { Form, showSelect } from './test-support.ts'

const items = { Small: 1, Medium: 2, Large: 3 }

async function showList(form: Form): Promise<HTMLSelectElement> {
  const root = await showSelect('selectManyChoice', form)
  const select = root.querySelector('select')!
  select.focus()
  return select
}

test('the choice is reported when the user leaves the list, with the types of the items', async () => {
  const form = new Form({ value: [2], items })
  const select = await showList(form)
  select.options[2]!.selected = true
  select.blur()
  await vi.waitFor(() => expect(form.changes).toEqual([{ oldValue: [2], newValue: [2, 3] }]))
  expect(form.value).toEqual([2, 3])
})

test('the value stays the same if the user changes nothing, even if no item has it', async () => {
  const form = new Form({ value: [2, 9], items })
  const select = await showList(form)
  select.blur()
  await vi.waitFor(() => expect(form.changes).toEqual([{ oldValue: [2, 9], newValue: [2, 9] }]))
})

test('read-only, it lists the chosen labels', async () => {
  const root = await showSelect('selectManyChoice', new Form({ value: [3, 1], items }), 'readOnly="true"')
  expect(root.querySelector('.field-value')!.textContent).toBe('Small, Large')
})

test.for<[string, (code: number) => unknown]>([
  ['numbers', code => code],
  ['records', code => ({ code, since: { date: new Date(2026, 0, code) } })],
])('a change of the model does not affect what the user is choosing among %s', async ([, make]) => {
  const [tiny, small, medium, large] = [0, 1, 2, 3].map(make)
  const form = new Form({ value: [medium], items: { Small: small, Medium: medium, Large: large } })
  const select = await showList(form)
  select.options[2]!.selected = true
  form.container!.change(() => (form.value = [make(1), make(2)]))
  await vi.waitFor(() => expect(select.options[0]!.selected).toBe(true))
  form.container!.change(
    () => (form.items = { Tiny: tiny, Little: make(1), Medium: make(2), Large: make(3) }),
  )
  const current = document.querySelector('select')!
  expect(current).toHaveProperty('length', 4)
  expect(document.activeElement).toBe(current)
  current.blur()
  await vi.waitFor(() => expect(form.value).toMatchObject([small, medium, large]))
})
