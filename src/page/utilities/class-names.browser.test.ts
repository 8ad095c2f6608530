import { expect, test } from 'vitest'
import { addCSSClassName, getCSSClassNameIndex, removeCSSClassName } from './class-names.ts'

test.each([
  ['afoo bfoo', -1],
  ['foo-bar foo', 8],
  ['xfoo foo foox', 5],
  ['a\tfoo', -1],
  [null, -1],
])('in "%s" the class "foo" is at %d', (classes, index) => {
  expect(getCSSClassNameIndex(classes, 'foo')).toBe(index)
})

test('adds and removes whole class names', () => {
  const element = document.createElement('div')
  const changes = [
    addCSSClassName(element, 'foo'),
    addCSSClassName(element, 'foo-bar'),
    addCSSClassName(element, 'foo'),
    removeCSSClassName(element, 'bar'),
    removeCSSClassName(element, 'foo'),
    addCSSClassName(element, null),
  ]
  expect(changes).toEqual([true, true, false, false, true, false])
  expect(element.classList).toHaveLength(1)
  expect(element).toHaveProperty('className', 'foo-bar ')
})
