import { beforeEach, expect, test } from 'vitest'
import { JavaScriptContext } from '../model/context.ts'
import { evaluate } from './parser.ts'
import { JavaScriptExpressionFactory, ValueExpression } from './value-expression.ts'
import { ValueReference } from './value-reference.ts'

const factory = new JavaScriptExpressionFactory()
let context: JavaScriptContext

beforeEach(() => {
  context = new JavaScriptContext()
  context.setVariable('a', { b: [{ c: 1 }, { c: 2 }], 'x.y': {} })
  context.setVariable('i', 1)
  context.setVariable('gone', null)
  context.setVariable('text', 'abc')
})

function write(text: string, value: unknown): void {
  factory.createValueExpression(context, text).setValue(context, value)
}

test.each([
  'plain',
  'a.b',
  'a.b[i].c',
  'a.b[0].c',
  "a['x.y'].z",
  'a.b[3]',
  'p.q.r',
  'gone.again',
  'a.constructor.name',
  'a.__proto__.name',
  'deviceScope.hardware.screen.width',
])('a value that is written to %s can be read there', path => {
  write(`#{${path}}`, 'new')
  expect(evaluate(context, `#{${path}}`)).toBe('new')
})

test('a write changes only the value that it names', () => {
  write('#{a.b[i].c}', 'new')
  expect(evaluate(context, '#{a}')).toEqual({ b: [{ c: 1 }, { c: 'new' }], 'x.y': {} })
  expect(evaluate(context, '#{i}')).toBe(1)
  write('#{a.__proto__.polluted}', true)
  expect({}).not.toHaveProperty('polluted')
})

test.each(['literal', '#{1 + i}', 'x#{i}', '#{i + 1}', '#{a ? i : i}', '#{text.length}', '#{a.b.first}'])(
  '%s cannot be written',
  text => {
    expect(() => write(text, 'new')).toThrow(
      expect.objectContaining({ name: 'PropertyNotWritableException' }),
    )
    expect(evaluate(context, '#{i}')).toBe(1)
  },
)

test('a value expression is a read-only blank without a text, and null without an expression', () => {
  const blank = factory.createValueExpression(context)
  expect([blank.getValue(context), blank.isReadOnly(context)]).toEqual([' ', true])
  const none = new ValueExpression(context)
  expect([none.getValue(context), none.isReadOnly(context), none.getType(context)]).toEqual([
    null,
    true,
    'object',
  ])
})

test('a reference finds the owner of the last property, and creates it on request', () => {
  const reference = new ValueReference(context, 'a.b[0].c', false)
  expect(reference).toMatchObject({ baseObject: { c: 1 }, baseName: '0', propertyName: 'c' })
  expect([reference.isPropertyObjectResolved(), reference.resolve()]).toEqual([false, 1])

  const single = new ValueReference(context, 'text', false)
  expect([single.isBaseObjectResolved(), single.propertyName, single.resolve()]).toEqual([
    false,
    'text',
    'abc',
  ])

  expect(() => new ValueReference(context, 'p.q.r', false)).toThrow('p')
  expect(new ValueReference(context, 'p.q.r', true)).toMatchObject({ baseObject: {}, baseName: 'q' })
  expect(evaluate(context, '#{p}')).toEqual({ q: {} })
  expect(new ValueReference(context, 'p.q.r', false).resolve()).toBeUndefined()
  expect(new ValueReference(context, { c: 1 }, 'c', false).propertyObject).toBe(1)
})
