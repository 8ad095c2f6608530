import { expect, test } from 'vitest'
import { debugText } from './debug-text.ts'
import { isException, isType, obfuscate, removeDuplicates } from './values.ts'

test('a type is recognised by the end of its name', () => {
  const record = { '.type': 'quorix.tavoqv.framework.exception.ELException' }
  expect(['ELException', 'xception', '', 'Pair'].map(name => isType(record, name))).toEqual([
    true,
    true,
    true,
    false,
  ])
  expect([null, 'text', {}].map(value => isType(value, 'own'))).toEqual([true, true, true])
  expect(isException({ '.exception': false, '.type': 'a.b.SomeException' })).toBe(true)
  expect(isException({ '.exception': 'true' })).toBe(false)
  expect(isException(undefined)).toBe(false)
})

test.each([
  [{ a: 1, run() {}, b: [true] }, ' {a: 1; b: [0: true]; }'],
  [null, ' {}'],
  [[], ' '],
  ['text', ' text'],
  [undefined, ' undefined'],
])('the debug text of %j', (value, text) => {
  expect(debugText(value)).toBe(text)
})

test('duplicates are removed from the list itself, which is then sorted as text', () => {
  const list = ['c', 'a', 'b', 'a']
  expect(removeDuplicates(list)).toBe(list)
  expect(list).toEqual(['a', 'b', 'c'])
  expect(removeDuplicates([9, 10, 9])).toEqual([10, 9])
  expect(removeDuplicates('no list')).toBe('no list')
})

test('obfuscating changes only letters, and doing it twice restores the text', () => {
  expect(obfuscate('Abc-Xyz 1é')).toBe('Nop-Klm 1é')
  expect(obfuscate(obfuscate('Password!'))).toBe('Password!')
})
