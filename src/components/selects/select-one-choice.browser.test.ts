import { expect, test, vi } from 'vitest'
import { showPage } from '../../page/test-support.ts'
import { Form, showSelect } from './test-support.ts'

const items = { Small: 1, Medium: 2, Large: 3 }

function choose(select: HTMLSelectElement, at: number): void {
  select.selectedIndex = at
  select.dispatchEvent(new Event('change', { bubbles: true }))
}

test('no item is chosen if none has the value, and each change reports what was chosen before', async () => {
  const form = new Form({ value: 9, items })
  const select = (await showSelect('selectOneChoice', form)).querySelector('select')!
  expect(select.selectedIndex).toBe(-1)
  choose(select, 0)
  await vi.waitFor(() => expect(form.changes).toHaveLength(1))
  choose(select, 2)
  await vi.waitFor(() => expect(form.changes).toHaveLength(2))
  expect(form.value).toBe(3)
  expect(form.changes.map(({ oldValue, newValue }) => [oldValue ?? null, newValue])).toEqual([
    [null, 1],
    [1, 3],
  ])
})

test('if it is read-only, it only shows the label', async () => {
  const root = await showSelect('selectOneChoice', new Form({ value: 2, items }), 'readOnly="true"')
  expect(root.querySelector('select')).toBeNull()
  expect(root.querySelector('.field-value')!.textContent).toBe('Medium')
})

test('a record is shown as chosen although the page has asked for properties that it lacks', async () => {
  const items = [
    { label: 'Ada', value: { id: 1, phone: '17', site: { name: 'Bath' } } },
    { label: 'Ben', value: { id: 2 } },
  ]
  const job = { helper: items[0]!.value, items }
  await showPage(
    `<zov:selectOneChoice value="#{job.helper}" styleClass="#{job.helper.phone} #{job.helper.site.name}">
      <zov:selectItems value="#{job.items}"/>
    </zov:selectOneChoice>`,
    { beans: { job } },
  )
  const select = document.querySelector('select')!
  choose(select, 1)
  await vi.waitFor(() => expect(document.querySelector('.field')!.className).not.toContain('Bath'))
  expect([job.helper.id, select.selectedIndex]).toEqual([2, 1])
})
