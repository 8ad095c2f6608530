import { afterEach, expect, test } from 'vitest'
import { addVariable, context, removeVariable, TreeNode } from '../model/index.ts'
import { getContextFreeExpression, getTerms, parse } from './parser.ts'

afterEach(() => {
  for (const name of ['bindings', 'row']) removeVariable(name)
  context.clearWeakReferences()
})

test.each([
  ['#{a.b + c.d}', ['a.b', 'c.d']],
  ['#{b.x + a.y + b.x}', ['a.y', 'b.x']],
  ['#{a[b.c]}', ['a[b.c]', 'b.c']],
  ['#{a[b].c}', ['a[b]', 'a[b].c', 'b']],
  ['#{a.b[0].c[1]}', ['a.b[0]', 'a.b[0].c[1]']],
  ['#{a[0] + a}', ['a', 'a[0]']],
  ['#{bean.method(x)}', ['bean.method(x)', 'x']],
  ['#{bean.find(x).name}', ['bean.find(x).name', 'x']],
  ['Hello', []],
])('%s depends on %j', (text, terms) => {
  expect(getTerms(text)).toEqual(terms)
})

test.each([
  ['#{a.b}', false, false],
  ['abc', false, true],
  ['#{a[0]}', true, false],
  ['#{a + 1}', true, false],
  ['#{1 + a}', true, true],
  ['x#{a}', true, true],
])('%s: complex %s, read-only %s', (text, isComplex, isReadOnly) => {
  const expression = parse(text)
  expect([expression.isComplexExpression(), expression.isReadOnly()]).toEqual([isComplex, isReadOnly])
})

test.each([
  ['color: #{row.color}', '#{("color: " + (("|" + row.color) + "|"))}'],
  ["#{row.isLate ? 'color: red' : row.style}", '#{((row.isLate)? "color: red" : (("|" + row.style) + "|"))}'],
  ["width: #{row.width + 1}#{'px'}", '#{(("width: " + (("|" + (row.width + 1)) + "|")) + "px")}'],
  ['#{row.style()}', '#{row.style()}'],
])('%s with marks is %s', (text, marked) => {
  expect(parse(text).markValues('|')).toBe(marked)
})

test('an expression lists its paths as they are written', () => {
  const expression = parse('#{b.x + a[b.x] * f(c)}')
  expect(expression.dependentObjects()).toEqual(['b.x', 'a', 'f', 'c'])
  expect([expression.isLiteralText(), parse('#{1 + 1}').isLiteralText()]).toEqual([false, true])
  expect([expression.equals(parse('#{b.x+(a[b.x]*f(c))}')), expression.equals(parse('#{b.x}'))]).toEqual([
    true,
    false,
  ])
})

test('a row is named by its full path, whatever variable it is bound to', () => {
  const model = { id: 'bindings.people', treeNodeBindings: { keys: ["O'Neil.7]"], providers: {} } }
  addVariable('bindings', { people: { collectionModel: model } })
  addVariable('row', new TreeNode(model, 0))
  const path = "bindings.people.collectionModel.treeNodeBindings.providers['O\\'Neil.7]'].name"
  expect(getTerms('Hello #{row.name}')).toEqual([path])
  expect(getContextFreeExpression('#{row.name}')).toBe(`#{${path}}`)
  const alias = context.getWeakReference(path)
  expect(alias).toBe('_0.name')
  expect(getContextFreeExpression(`#{${alias}}`)).toBe(`#{${path}}`)
  expect(parse('#{row.name}').toString()).toBe('row.name')
})
