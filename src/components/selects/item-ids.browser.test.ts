import { expect, test, vi } from 'vitest'
import { finger } from '../../page/gestures/test-support.ts'
import { Form, showSelect } from './test-support.ts'

test.for([
  ['selectOneRadio', 'T', 'M'],
  ['selectManyCheckbox', ['T'], ['T', 'M']],
])(
  '%s chooses the pressed item even if another one takes its place during the press',
  async ([tag, value, chosen]) => {
    const form = new Form({ value, items: { Tea: 'T', Milk: 'M' } })
    const root = await showSelect(tag as string, form)
    await finger.press(root.querySelectorAll('.zov-selectItem')[1]!)
    form.container!.change(() => (form.items = { Salt: 'S', Tea: 'T', Milk: 'M' }))
    await vi.waitFor(() => expect(document.querySelectorAll('.zov-selectItem')).toHaveLength(3))
    await finger.lift()
    await vi.waitFor(() => expect(form.value).toEqual(chosen))
  },
)
