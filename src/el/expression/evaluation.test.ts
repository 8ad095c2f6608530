import { beforeEach, expect, test } from 'vitest'
import { JavaScriptContext } from '../model/context.ts'
import { evaluate, parse } from './parser.ts'
import { escapeText } from './quoting.ts'

let context: JavaScriptContext

beforeEach(() => {
  context = new JavaScriptContext()
  const variables = {
    order: {
      total: 120,
      qty: 3,
      lines: [
        { sku: 'A-1', price: 12.5 },
        { sku: 'B.2', price: 7 },
      ],
    },
    i: 1,
    stock: { 'B.2': { left: 0 } },
    flag: 'false',
    name: 'Ann',
    nothing: { '.null': true },
    gone: null,
    toList: (...args: unknown[]) => args.slice(0, -1),
  }
  for (const [name, value] of Object.entries(variables)) context.setVariable(name, value)
})

test.each([
  ['#{order.lines[i].price * order.qty - -order.lines[0].price}', 33.5],
  ['#{stock[order.lines[i].sku].left + order.lines.length}', 2],
  ['Total: #{order.total div 4} of #{order.qty}', 'Total: 30 of 3'],
  ['Hello #{name}#{gone}#{nothing}!', 'Hello Ann!'],
  ['#{2}#{3}', '23'],
  ["#{'10' lt '9'}", true],
  ["#{10 lt '9'}", false],
  ["#{'a' < 'b' and 'hip' gt 'hit'}", false],
  ["#{'1' + 2}", '12'],
  ["#{'5' * '2'}", 10],
  ['#{null + 1}', 1],
  ["#{'x' # null}", 'x'],
  ["#{'abc' * 1}", Number.NaN],
  ['#{-7 % 3}', -1],
  ['#{10 mod 4}', 2],
  ['#{1/0}', Number.POSITIVE_INFINITY],
  ['#{order.qty >= 3 ? "many" : order.qty >= 2 ? "few" : "one"}', 'many'],
  ['#{flag or 0}', 0],
  ['#{name or flag}', 'Ann'],
  ['#{!flag}', true],
  ['#{flag == false}', true],
  ["#{'1' == 1 and null != 0 and null == ''}", true],
  ['#{order == order}', true],
  ["#{order.lines == '[object Object],[object Object]'}", true],
  ['#{nothing}', { '.null': true }],
  ["#{nothing == '' and nothing == null and gone == nothing}", true],
  ['#{nothing != nothing or name == null or null == name}', false],
  ['#{empty nothing and !nothing}', true],
  ["#{empty '' and empty gone}", true],
  ['#{empty 0 or empty order.lines}', false],
  ['#{name[1]}', 'n'],
  ['#{order.lines[7]}', null],
  ['#{order.lines[7].price}', null],
  ['#{toList(flag ? 1 : 2, 1 + 2)}', [2, 3]],
  ['#{toList(order.lines)}', [[expect.anything(), expect.anything()]]],
  ['#{toList()}', []],
  ['#{name.inputValue}', 'Ann'],
])('%s is %j', (text, value) => {
  expect(evaluate(context, text)).toEqual(value)
})

test.each([
  ['#{flag ? order.total : missing}', 'missing'],
  ['#{missing.total}', 'missing'],
  ['#{order.missing.total}', 'missing'],
  ['#{order.missing}', 'order.missing'],
  ['#{order.inputValue}', 'order.inputValue'],
  ['#{gone.total}', 'gone.total'],
  ['#{order.constructor}', 'order.constructor'],
  ['#{toString}', 'toString'],
  ['#{missing(order)}', 'missing'],
])('%s is not in the cache: %s', (text, name) => {
  expect(() => evaluate(context, text)).toThrow(
    expect.objectContaining({ name: 'PropertyNotFoundException', message: name }),
  )
})

test('only functions can be called, and null has no elements', () => {
  expect(() => evaluate(context, '#{name(1)}')).toThrow('Ann is not a function')
  expect(() => evaluate(context, '#{gone[0]}')).toThrow()
})

test.each(["O'Neil.7]", 'say "hi"', 'C:\\', '#{order}', 'a}b', '\t\u00ad\u2028', '__proto__'])(
  'the key %j finds its member, also after the expression has been written back as text',
  key => {
    context.setVariable('table', JSON.parse(`{${JSON.stringify(key)}: "found"}`))
    const text = `#{table['${escapeText(key)}']}`
    expect(evaluate(context, text)).toBe('found')
    expect(evaluate(context, `#{${parse(text)}}`)).toBe('found')
  },
)
