import { expect, test, vi } from 'vitest'
import { Form, showSelect } from './test-support.ts'

const items = { Small: 1, Medium: 2, Large: 3 }

const findChecked = (root: HTMLElement) =>
  [...root.querySelectorAll('.zov-selected')].map(item => item.textContent)

test('a tap on an item adds its value in the order of the items, and another tap removes it', async () => {
  const form = new Form({ value: [3, 1], items })
  const root = await showSelect('selectManyCheckbox', form)
  const medium = root.querySelectorAll<HTMLElement>('.zov-selectItem')[1]!
  medium.click()
  expect(findChecked(root)).toEqual(['Small', 'Medium', 'Large'])
  await vi.waitFor(() => expect(form.changes).toHaveLength(1))
  medium.click()
  await vi.waitFor(() => expect(form.changes).toHaveLength(2))
  expect(medium.querySelector('.checkbox')!.ariaChecked).toBe('false')
  expect(form.changes[1]).toEqual({ oldValue: [1, 2, 3], newValue: [1, 3] })
  expect(form.value).toEqual([1, 3])
})

test('items with the same value are chosen and removed together', async () => {
  const form = new Form({ value: [], items: { Tea: 'T', Chai: 'T', Milk: 'M' } })
  const root = await showSelect('selectManyCheckbox', form)
  const chai = root.querySelectorAll<HTMLElement>('.zov-selectItem')[1]!
  chai.click()
  expect(findChecked(root)).toEqual(['Tea', 'Chai'])
  await vi.waitFor(() => expect(form.value).toEqual(['T']))
  chai.click()
  expect(findChecked(root)).toEqual([])
  await vi.waitFor(() => expect(form.value).toEqual([]))
})

test.for<[unknown, string[]]>([
  [null, []],
  [2, ['Medium']],
  [[null], ['None']],
  [
    ['1', '2'],
    ['Small', 'Medium'],
  ],
])('the value %j chooses %j', async ([value, labels]) => {
  const form = new Form({ value, items: { ...items, None: null } })
  expect(findChecked(await showSelect('selectManyCheckbox', form))).toEqual(labels)
})

test('items can stand for dates and records', async () => {
  const [monday, tuesday] = [{ date: new Date(2026, 0, 5) }, { date: new Date(2026, 0, 6) }]
  const days = [
    { label: 'Monday', value: monday },
    { label: 'Tuesday', value: tuesday },
    { label: 'Any day', value: monday.date },
  ]
  const form = new Form({ value: [tuesday, monday.date], items: days })
  const root = await showSelect('selectManyCheckbox', form)
  expect(findChecked(root)).toEqual(['Tuesday', 'Any day'])
  root.querySelector<HTMLElement>('.zov-selectItem')!.click()
  await vi.waitFor(() => expect(form.value).toEqual([monday, tuesday, monday.date]))
})

test('read-only, it lists the chosen labels in the order of the items', async () => {
  const root = await showSelect('selectManyCheckbox', new Form({ value: [3, 1], items }), 'readOnly="true"')
  expect(root.querySelector('.readOnlyLabel')!.textContent).toBe('Small, Large')
})
