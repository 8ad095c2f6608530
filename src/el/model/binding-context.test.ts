import { beforeEach, expect, test } from 'vitest'
import { type Container, startContainer } from '../../container/index.ts'
import '../publish.ts'
import {
  addDataChangeListeners,
  context,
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
} from './index.ts'
import { answer } from './test-support.ts'

let container: Container

beforeEach(() => {
  container = startContainer({
    bindings: { p: { note: { inputValue: 'p' } }, q: { note: { inputValue: 'q' } } },
  })
})

const switchTo = (pageDef: string, instance: number) =>
  answer((done, failed) => setContextInstance(pageDef, instance, false, false, done, failed))

test('an instance that is shown again finds its bindings and its listeners', async () => {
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

test('the empty name clears the bindings and the aliases of rows; another name leaves them', async () => {
  setLocalValue({ name: '#{bindings.x}', value: 1 }, null, null)
  const alias = context.addCompressedReference('bindings.x')
  await answer((done, failed) => setContext('p', done, failed))
  expect(getLocalValue(`#{${alias}}`)).toBe(1)
  await answer((done, failed) => setContext(null, done, failed))
  expect(context.getVariableMapper().resolveVariable('bindings')).toEqual({})
  expect(context.uncompressReference(alias)).toBe(alias)
})

test('an answer to the page before leaves nothing for the next one', async () => {
  await answer((done, failed) => setContext('p', done, failed))
  getValue('#{bindings.note.inputValue}', null, null)
  await answer((done, failed) => setContext('', done, failed))
  expect(getLocalValue('#{bindings.note.inputValue}')).toBeUndefined()
})

test('the Java layer answers which context is current, and keeps the scopes of page flows', async () => {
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
