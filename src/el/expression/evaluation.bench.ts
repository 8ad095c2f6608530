import { bench, describe } from 'vitest'
import { JavaScriptContext } from '../model/context.ts'
import { evaluate } from './parser.ts'

const context = new JavaScriptContext()
context.setVariable('i', 1)
context.setVariable('order', {
  total: 120,
  open: 'true',
  customer: { name: 'Ann', address: { city: 'Graz' } },
  lines: Array.from({ length: 100 }, (_, index) => ({ sku: `A-${index}`, price: index + 0.5 })),
})

/** Typical attributes of a page: mostly single paths, some texts and conditions, few calculations. */
const forms = [
  (n: number) => `#{order.lines[${n}].sku}`,
  (n: number) => `#{order.customer.address.city}${' '.repeat(n)}`,
  (n: number) => `Line ${n}: #{order.lines[${n}].price} of #{order.total}`,
  (n: number) => `#{order.open and order.total >= ${n} ? 'open' : 'closed'}`,
  (n: number) => `#{order.lines[i].price * ${n} - order.total div 4}`,
  (n: number) => `#{empty order.customer.name || order.lines.length == ${n}}`,
]
const texts = Array.from({ length: 300 }, (_, index) => forms[index % forms.length]!(Math.floor(index / 6)))

describe('300 distinct expressions', () => {
  bench('warm: every text was seen before', () => {
    for (const text of texts) evaluate(context, text)
  })

  let run = 0
  bench('cold: every text is new', () => {
    run++
    for (const text of texts) evaluate(context, `${text} ${run}`)
  })
})
