import { expect, test, vi } from 'vitest'
import { Form, showSelect } from './test-support.ts'

const items = { Small: 1, Medium: 2, Large: 3, Huge: 4 }

test('the buttons share a row, or are below each other', async () => {
  const widths = (root: HTMLElement) =>
    [...root.querySelectorAll<HTMLElement>('.zov-selectItem')].map(item => item.style.width)
  const strip = await showSelect('selectOneButton', new Form({ value: 1, items }))
  expect(widths(strip)).toEqual(Array(4).fill('24.75%'))
  const stack = await showSelect('selectOneButton', new Form({ value: 1, items }), 'layout="vertical"')
  expect(widths(stack)).toEqual(Array(4).fill(''))
  expect(stack.classList).toContain('vertical')
})

test('a tap on the selected button reports it again', async () => {
  const form = new Form({ value: 1, items })
  const root = await showSelect('selectOneButton', form)
  root.querySelector<HTMLElement>('[aria-selected=true]')!.click()
  await vi.waitFor(() => expect(form.changes).toEqual([{ oldValue: 1, newValue: 1 }]))
})
