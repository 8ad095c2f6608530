import { expect, test, vi } from 'vitest'
import { showPage } from '../../page/test-support.ts'
import '../../styles/zov.css'
import '../panels/index.ts'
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

test('a word that is too long for its button continues on the next line', async () => {
  await showPage(`
    <zov:panelFormLayout inlineStyle="width: 200px">
      <zov:selectOneButton id="state" label="State">
        <zov:selectItem label="New" value="1"/><zov:selectItem label="Renovierungsbedürftig" value="2"/>
      </zov:selectOneButton>
    </zov:panelFormLayout>
  `)
  const state = document.getElementById('state')!
  const word = document.createRange()
  word.selectNodeContents(state.querySelectorAll('.zov-selectItem')[1]!)
  expect(word.getBoundingClientRect().right).toBeLessThan(state.getBoundingClientRect().right)
})
