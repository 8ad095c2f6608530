import { expect, test } from 'vitest'
import type { LogicalObject } from './logical-object.ts'
import { KroSelectionHandler } from './selection-handler.ts'

const log: string[] = []

function item(id: unknown, more: LogicalObject = {}) {
  let selected = false
  return {
    getId: () => id,
    isSelectable: () => true,
    isSelected: () => selected,
    setSelected(on: boolean) {
      selected = on
      log.push(`${on ? '+' : '-'}${id}`)
    },
    ...more,
  }
}

const ids = (handler: KroSelectionHandler) => handler.getSelection().map(selected => selected.getId())

test('clicks select according to the type of selection', () => {
  const [a, b, c, title] = [item('A'), item('B'), item('C'), { getTooltip: () => 'title' }]
  const other = item('other', { isUnrelatedToSelection: () => true })
  const single: [LogicalObject | undefined, boolean, boolean, string[]][] = [
    [a, true, true, ['A']],
    [b, true, true, ['B']],
    [b, false, false, ['B']],
    [other, false, false, ['B']],
    [title, false, true, []],
    [undefined, false, false, []],
  ]
  const multiple: typeof single = [
    [a, true, true, ['A']],
    [b, true, true, ['A', 'B']],
    [undefined, true, false, ['A', 'B']],
    [a, false, false, ['A', 'B']],
    [a, true, true, ['B']],
    [a, true, true, ['B', 'A']],
    [c, false, true, ['C']],
  ]
  for (const [type, steps] of Object.entries({ s: single, m: multiple })) {
    const handler = new KroSelectionHandler(type)
    for (const [target, isMultiSelect, changed, selected] of steps) {
      expect(handler.processClick(target, isMultiSelect)).toBe(changed)
      expect(ids(handler)).toEqual(selected)
    }
  }
  expect(log.slice(-3)).toEqual(['-A', '-B', '+C'])
})

test('an id selects the first selectable object that has it', () => {
  const key = { equals: (other: unknown) => (other as { key: number }).key === 7 }
  const targets = [
    item('A', { isSelectable: () => false }),
    undefined,
    item('A'),
    item('A'),
    item({ key: 7 }),
    item(1),
  ]
  const handler = new KroSelectionHandler()
  handler.processInitialSelections(['missing', key, 'A', 'A', '1'], targets)
  expect(handler.getSelection()).toEqual([targets[4], targets[2]])
})

test('the selection carries over to the objects of a new drawing', () => {
  const handler = new KroSelectionHandler('m')
  for (const id of ['A', 'B', 'C']) handler.processClick(item(id), true)
  const [c, a, d] = [item('C'), item('A'), item('D')]
  handler.replaceTargets([c, a, d])
  expect(handler.getSelection()).toEqual([a, c])
  expect([a, c, d].map(target => target.isSelected())).toEqual([true, true, false])
})

test('a click on an object of the previous drawing selects its replacement', () => {
  const handler = new KroSelectionHandler('m')
  const [former, gone, present] = [item('A'), item('B'), item('A')]
  handler.replaceTargets([former, gone])
  handler.replaceTargets([present])
  expect([handler.processClick(former, true), handler.processClick(gone, true)]).toEqual([true, false])
  expect(handler.getSelection()).toEqual([present])
  expect(handler.getSelection()[0]).toBe(present)
})
