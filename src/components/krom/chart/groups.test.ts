import { expect, test } from 'vitest'
import { findGroups } from './groups.ts'

const item = (seriesId: string, group?: string, groupId?: string) => ({ seriesId, group, groupId })

test.each([
  [
    'a series that lacks an item leaves a gap',
    [item('North', 'Q1'), item('North', 'Q3'), item('South', 'Q1'), item('South', 'Q2'), item('South', 'Q3')],
    ['Q1', 'Q3', 'Q2'],
    [0, 1, 0, 2, 1],
  ],
  [
    'two items of a series at one group stand side by side',
    [item('A', 'Q1'), item('A', 'Q2'), item('A', 'Q1'), item('B', 'Q2')],
    ['Q1', 'Q1', 'Q2'],
    [0, 2, 1, 2],
  ],
  [
    'a group is known by its id, with its first name, and is not the one that has the id as its name',
    [item('A', 'Jan', 'g1'), item('B', 'January', 'g1'), item('A', 'g1')],
    [{ id: 'g1', name: 'Jan' }, 'g1'],
    [0, 0, 1],
  ],
  ['items without a group follow each other', [item('A'), item('A'), item('B')], [], [0, 1, 0]],
])('%s', (_, items, groups, indexes) => {
  expect(findGroups(items)).toEqual({ groups, indexes })
})
