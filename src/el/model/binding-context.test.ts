import { beforeEach, expect, test, vi } from 'vitest'
import { type Container, startContainer } from '../../container/index.ts'
import '../publish.ts'
import {
  addDataChangeListeners,
  context,
  flushGetValueBatchRequest,
  getContextId,
  getLocalValue,
  getValue,
  popPageFlowScope,
  processDataChangeEvent,
  pushPageFlowScope,
  removeContextInstance,
  setContext,
  setContextInstance,
  setLocalValue,
  setValue,
  startGetValueBatchRequest,
} from './index.ts'
import { answer } from './test-support.ts'

let container: Container

beforeEach(() => {
  container = startContainer({
    bindings: { p: { note: { inputValue: 'p' } }, q: { note: { inputValue: 'q' } } },
  })
})

const NOTE = '#{bindings.note.inputValue}'

function readInBatch(...expressions: string[]): unknown[] {
  startGetValueBatchRequest()
  const values = expressions.map(expression => getLocalValue(expression))
  flushGetValueBatchRequest()
  return values
}

const switchTo = (pageDef: string, instance: number) =>
  answer((done, failed) => setContextInstance(pageDef, instance, false, false, done, failed))

test('an instance that is shown again still has its bindings and listeners', async () => {
  const heard: unknown[] = []
  await switchTo('p', 1)
  addDataChangeListeners('#{bindings.note.inputValue}', () =>
    heard.push(getLocalValue('#{bindings.note.inputValue}')),
  )
  await answer((done, failed) => getValue('#{bindings.note.inputValue}', done, failed))
  await switchTo('q', 2)
  expect(getLocalValue('#{bindings.note.inputValue}')).toBeUndefined()
  processDataChangeEvent({ variableChanges: { 'bindings.note.inputValue': 'other' } })
  expect(heard).toEqual([])
  await switchTo('p', 1)
  expect(getLocalValue('#{bindings.note.inputValue}')).toBe('p')
  processDataChangeEvent({ variableChanges: { 'bindings.note.inputValue': 'new' } })
  expect(heard).toEqual(['new'])
  await answer((done, failed) => removeContextInstance('p', 1, done, failed))
  processDataChangeEvent({ variableChanges: { 'bindings.note.inputValue': 'gone' } })
  expect(heard).toEqual(['new'])
  await switchTo('p', 1)
  expect(getLocalValue('#{bindings.note.inputValue}')).toBeUndefined()
})

test('an empty name clears the bindings and the aliases of rows; any other name keeps them', async () => {
  setLocalValue({ name: '#{bindings.x}', value: 1 }, null, null)
  const alias = context.addCompressedReference('bindings.x')
  await answer((done, failed) => setContext('p', done, failed))
  expect(getLocalValue(`#{${alias}}`)).toBe(1)
  await answer((done, failed) => setContext(null, done, failed))
  expect(context.getVariableMapper().resolveVariable('bindings')).toEqual({})
  expect(context.uncompressReference(alias)).toBe(alias)
})

let instances = 10

const leaveByName = async () => {
  await answer((done, failed) => setContext('', done, failed))
  await answer((done, failed) => setContext('q', done, failed))
}

/** The page has a request pending when the user moves on. The response arrives when the next page is shown. */
test.for([
  ['a read', () => getValue(NOTE, null, null), leaveByName],
  ['a read', () => getValue(NOTE, null, null), () => switchTo('q', ++instances)],
  ['a read in a batch', () => readInBatch(NOTE), leaveByName],
  ['a read of what is not there', () => readInBatch('#{bindings.other}'), leaveByName],
  ['a write', () => setValue({ name: NOTE, value: 'typed' }, null, null), leaveByName],
  ['a write', () => setValue({ name: NOTE, value: 'typed' }, null, null), () => switchTo('q', ++instances)],
] as const)('%s of the previous page does not affect the next one', async ([_name, ask, leave]) => {
  await switchTo('p', ++instances)
  const lags = [50]
  container.lag = () => lags.shift() ?? 0
  ask()
  await leave()
  const known = container.requests.length
  await new Promise(resolve => setTimeout(resolve, 60))
  expect(getLocalValue(NOTE)).toBeUndefined()
  expect(readInBatch(NOTE, '#{bindings.other}')).toEqual([undefined, undefined])
  expect(container.requests.length).toBe(known + 1)
  await vi.waitFor(() => expect(getLocalValue(NOTE)).toBe('q'))
})

test.for([
  ['name', () => answer((done, failed) => setContext('', done, failed))],
  ['instance', () => switchTo('q', ++instances)],
] as const)('a change reported while leaving by %s is not shown on the next page', async ([_name, leave]) => {
  await switchTo('p', ++instances)
  const left = leave()
  container.push({ variableChanges: { 'bindings.note.inputValue': 'changed' } })
  await left
  expect(getLocalValue(NOTE)).toBeUndefined()
})

test('the Java layer returns the current context and keeps the page-flow scopes', async () => {
  await answer((done, failed) => setContext('p', done, failed))
  expect(await answer(getContextId)).toBe('p')
  await answer(pushPageFlowScope)
  await answer(popPageFlowScope)
  await expect(answer(popPageFlowScope)).rejects.toMatchObject({ '.exception': true })
  expect(container.requests.map(({ method }) => method).slice(-2)).toEqual([
    'popPageFlowScope',
    'popPageFlowScope',
  ])
})
