import { expect, test, vi } from 'vitest'
import texts from '../../resource/TAVOInfoBundle.json' with { type: 'json' }
import { bundles } from '../core/message-bundles.ts'
import { parse } from './parser.ts'

const log = vi.spyOn(console, 'log').mockImplementation(() => {})
bundles['TAVOInfoBundle'] = texts

test.each([
  ['#{a b}', 5, 'unexpected variable found'],
  ['#{a AND b}', 7, 'unexpected variable found'],
  ['#{a 5}', 5, 'unexpected number constant found'],
  ['#{a true}', 8, 'unexpected constant found'],
  ["#{a 'b'}", 7, 'unexpected string constant found'],
  ['#{a !b}', 5, 'unexpected (unary) operation found'],
  ['#{a * / b}', 7, 'unexpected operator found'],
  ['#{a + ? b}', 7, 'unexpected (ternary) operation found'],
  ['#{a $ b}', 4, "unknown character '$' found."],
  ['#{[a]}', 3, "unknown character '[' found."],
  ['#{a, b}', 4, "unknown character ',' found."],
  ["#{'s'(x)}", 6, "unknown character '(' found."],
  ['#{a[0].}', 7, "unknown character '.' found."],
  ["#{'abc}", 7, "unknown character '' found."],
  ["#{'a\\qb'}", 4, "Illegal escape sequence: '\\q'"],
  ["#{'#{x}'}", 0, 'nested EL Expressions are not supported.'],
  ['#{a', 3, 'no ending expression marker found'],
  ['#{a /* never closed }', 21, 'no ending expression marker found'],
  ['#{(a}', 5, 'non-matching () or []'],
  ['#{a)}', 5, 'non-matching () or []'],
  ['#{a[0)}', 7, 'non-matching () or []'],
  ['#{a +}', 6, "incorrect number of operands [3, 2] - { token[0] = 'a'  token[1] = '+' }"],
  ['#{a ? b}', 8, "incorrect number of operands [4, 3] - { token[0] = 'a'  token[1] = 'b'  token[2] = '?' }"],
  ['#{a[]}', 6, "incorrect number of operands [3, 2] - { token[0] = 'a'  token[1] = '[' }"],
])('%s is an error at column %i', (text, column, problem) => {
  log.mockClear()
  expect(() => parse(text)).toThrow(`EL Parsing Error: ${problem} -- [column ${column}] ${text}`)
  expect(log).toHaveBeenCalledOnce()
})

test.each([
  ['', '""'],
  ['#{}', '""'],
  ['Items [3] at 100#', '"Items [3] at 100#"'],
  ['#{a + b * c}', '(a + (b * c))'],
  ['#{a - b - c}', '((a - b) - c)'],
  ['#{(a+b)*(c+d)}', '((a + b) * (c + d))'],
  ['#{a || b && c}', '(a || (b && c))'],
  ['#{a < b == c}', '((a < b) == c)'],
  ['#{-a * b - -5}', '(((-a) * b) - (-5))'],
  ['#{+5}', '5'],
  ['#{!!not empty a}', '(!(!not(empty(a))))'],
  ['#{a ? b : c ? d : e}', '((a)? b : ((c)? d : e))'],
  ['#{a ? b ? c : d : e}', '((a)? ((b)? c : d) : e)'],
  ['#{f(t ? a : b, c + d)(e)}', 'f(((t)? a : b), (c + d))(e)'],
  ['#{f()}', 'f()'],
  ["#{a['x'][b.c].d.e(f[0], g)}", 'a["x"][b.c].d.e(f[0], g)'],
  ['#{a[0].empty + a[0].mod.div - b.find(c).not}', '((a[0].empty + a[0].mod.div) - b.find(c).not)'],
  ['#{b.find(c)[0].d(e)}', 'b.find(c)[0].d(e)'],
  ['#{(a ? b : c).d}', '((a)? b : c).d'],
  ['#{order.total * nextPage + level - empty_list}', '(((order.total * nextPage) + level) - empty_list)'],
  ['#{TRUE or null_value}', '(true or null_value)'],
  ['#{a /* note */ + b}', '(a + b)'],
  ['#{1.2.3 + .5 + 1.2E-3 + 1e}', '(((1.2 + 0.5) + 0.0012) + 1)'],
  ['x#{a}y', '(("x" + a) + "y")'],
  ['#{a}#{b}', '(("" + a) + b)'],
])('%s reads as %s', (text, written) => {
  expect(parse(text).toString()).toBe(written)
})
