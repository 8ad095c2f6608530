import { beforeEach, expect, test } from 'vitest'
import { type Container, startContainer } from '../../container/index.ts'
import '../publish.ts'
import { flushBatchRequest, getLocalValue, getValue, setValue, startBatchRequest } from './index.ts'

const NAME = '#{w.a}'
const REFUSED = {
  '.type': 'quorix.tavoqv.framework.api.NameValuePair',
  name: NAME,
  '.exception': true,
  value: {},
}
const STORED = { ...REFUSED, '.exception': undefined, value: 0 }
const LOST = 'lost'

let container: Container
/** The requests on their way: each takes its answer. */
let waiting: ((answer: unknown) => void)[]

beforeEach(() => {
  container = startContainer()
  container.push({ variableChanges: { w: { a: 1 } } })
  waiting = []
  container.channel.invoke = (_timeout, request, success, failure) =>
    waiting.push((answer: any) => {
      for (const callback of answer === LOST ? failure : success) callback(request, answer)
    })
})

const write = (value: unknown) => setValue({ name: NAME, value }, undefined, undefined)

test.for([
  ['both refused', [19, 20], [[REFUSED], [REFUSED]], 1],
  ['the first refused', [19, 5], [[REFUSED], [STORED]], 5],
  ['the second refused', [5, 19], [[STORED], [REFUSED]], 5],
  ['the same value, first lost', [5, 5], [LOST, [STORED]], 5],
] as const)('of two writes: %s', ([_name, values, answers, left]) => {
  values.forEach(write)
  for (const [index, answer] of answers.entries()) waiting[index]!(answer)
  expect(getLocalValue(NAME)).toBe(left)
})

test.for([5, 7])('what the model has told of stays when the write is lost: %d', told => {
  write(5)
  container.push({ variableChanges: { 'w.a': told } })
  waiting[0]!(LOST)
  expect(getLocalValue(NAME)).toBe(told)
})

test('what is refused in a batch does not stay', () => {
  startBatchRequest()
  write(19)
  flushBatchRequest(false, undefined)
  waiting[0]!([[REFUSED]])
  expect(getLocalValue(NAME)).toBe(1)
})

test.for([
  ['told of', () => container.push({ variableChanges: { 'w.a': 3 } })],
  ['written', () => write(3)],
] as const)('an answer does not replace what has been %s since it was asked for', ([_name, change]) => {
  getValue([NAME, '#{w.b}'], undefined, undefined)
  change()
  waiting[0]!([
    { ...STORED, value: 10 },
    { ...STORED, name: '#{w.b}', value: 2 },
  ])
  expect([getLocalValue(NAME), getLocalValue('#{w.b}')]).toEqual([3, 2])
})
