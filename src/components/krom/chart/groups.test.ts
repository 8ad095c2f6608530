import { expect, test } from 'vitest'
import { findGroups } from './groups.ts'

const item = (seriesId: string, group?: string, groupId?: string) => ({ seriesId, group, groupId })
const itemsOf = (seriesId: string, ...groups: string[]) => groups.map(group => item(seriesId, group))
const yearsOf = (seriesId: string, ...years: number[]) =>
  years.map(rank => ({ ...item(seriesId, `${rank} AD`), rank }))
const daysOf = (seriesId: string, ...days: number[]) =>
  days.map(rank => ({ ...item(seriesId, `Jan ${rank}`), rank, isDate: true }))

test.each([
  [
    'a series that lacks an item leaves a gap',
    [...itemsOf('North', 'Q1', 'Q3'), ...itemsOf('South', 'Q1', 'Q2', 'Q3')],
    ['Q1', 'Q2', 'Q3'],
    [0, 2, 0, 1, 2],
  ],
  [
    'months that the first series lacks come where the others have them',
    [...itemsOf('A', 'Jan', 'Apr'), ...itemsOf('B', 'Dec'), ...itemsOf('C', 'Feb', 'Mar', 'Apr', 'May')],
    ['Jan', 'Feb', 'Mar', 'Apr', 'Dec', 'May'],
    [0, 3, 4, 1, 2, 3, 5],
  ],
  [
    'numbers are sorted if they ascend in each series, but their first items do not',
    [...yearsOf('A', 1900, 1910), ...yearsOf('B', 1905, 1920), ...yearsOf('C', 1903, 1910)],
    ['1900 AD', '1903 AD', '1905 AD', '1910 AD', '1920 AD'],
    [0, 3, 2, 4, 1, 3],
  ],
  [
    'the order of the first items applies if it suits every series, even to numbers',
    [...yearsOf('A', 1900, 1910), ...yearsOf('B', 1905)],
    ['1900 AD', '1910 AD', '1905 AD'],
    [0, 1, 2],
  ],
  [
    'dates are sorted although no series has those of the others',
    [...daysOf('A', 5, 19), ...daysOf('B', 12), ...daysOf('C', 7, 26)],
    ['Jan 5', 'Jan 7', 'Jan 12', 'Jan 19', 'Jan 26'],
    [0, 3, 2, 1, 4],
  ],
  [
    'dates stay in the order of the rows if each series has only one',
    [...daysOf('A', 19), ...daysOf('B', 5), ...daysOf('C', 12)],
    ['Jan 19', 'Jan 5', 'Jan 12'],
    [0, 1, 2],
  ],
  [
    'numbers may descend, like the years of a list that begins with the newest',
    [...yearsOf('A', 1920, 1900), ...yearsOf('B', 1910, 1890), ...yearsOf('C', 1915, 1900)],
    ['1920 AD', '1915 AD', '1910 AD', '1900 AD', '1890 AD'],
    [0, 3, 2, 4, 1, 3],
  ],
  [
    'only groups that the series have in different orders are in the order of the first items',
    [...itemsOf('A', 'Tea', 'Cake', 'Ice'), ...itemsOf('B', 'Jam', 'Cake', 'Tea', 'Pie', 'Ice')],
    ['Jam', 'Tea', 'Cake', 'Pie', 'Ice'],
    [1, 2, 4, 0, 2, 1, 3, 4],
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
