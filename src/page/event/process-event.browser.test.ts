import $ from 'jquery'
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Container } from '#container'
import { flushBatchRequest, getLocalValue, removeVariable, startBatchRequest } from '#el'
import {
  ActionEvent,
  getElValue,
  hideLoadingIndicatorOnlyIfFirstTime,
  modes,
  noteUnsent,
  processZovEvent,
  registerRenderers,
  ValueChangeEvent,
} from '../index.ts'
import { showPage } from '../test-support.ts'

const calls: string[] = []
let container: Container

beforeAll(() =>
  registerRenderers('zov', {
    page(node) {
      const root = document.createElement('main')
      root.append(...node.renderSubNodes())
      return root
    },
    control: () => document.createElement('input'),
  }),
)

beforeEach(async () => {
  calls.length = 0
  removeVariable('order') // clears the cache of an earlier test
  modes.useBatchProcessing = false
  const order = {
    draft: 'two tickets',
    final: '',
    customer: { name: 'Ann' },
    payer: null,
    submit: (event: object) => calls.push(`submitted with ${Object.values(event)}`),
    fail() {
      throw new Error('broken method')
    },
    get secret() {
      throw new Error('broken property')
    },
    note: () => calls.push(`noted ${order.final}`),
  }
  container = await showPage(
    `<zov:control id="control" value="#{order.draft}" actionListener="#{order.submit}">
      <zov:setPropertyListener from="#{order.draft}" to="#{order.final}"/>
      <zov:actionListener type="valueChange" binding="#{order.submit}"/>
      <zov:actionListener binding="#{order.fail}"/>
      <zov:actionListener binding="#{order.note}"/>
      <zov:setPropertyListener type="copy" from="#{order.secret}" to="#{order.final}"/>
      <zov:setPropertyListener type="choose" from="#{order.customer}" to="#{order.payer}"/>
    </zov:control>`,
    { beans: { order } },
  )
  container.requests.length = 0
})

const node = () => $('#control').data('zovNode')

const outcomeOf = (event: ReturnType<typeof processZovEvent>) =>
  new Promise(resolve => event.done((isStored, isDone) => resolve({ isStored, isDone })))

test.each([
  ['step by step', false, 4],
  ['with one request for the values and one for the methods', true, 2],
])(
  'an action runs its listener tags in order, then the listener attribute: %s',
  async (_how, isBatch, count) => {
    modes.useBatchProcessing = isBatch
    await processZovEvent(node(), 'action', null, null, new ActionEvent())
    expect(calls).toEqual(['noted two tickets', 'submitted with quorix.tavoqv.zov.event.ActionEvent'])
    expect(container.requests).toHaveLength(count)
  },
)

test.each([false, true])(
  'sets a value that follows from the one set before, with batch processing: %s',
  async isBatch => {
    modes.useBatchProcessing = isBatch
    const names: Record<string, string> = { a: 'Ann', b: 'Ben' }
    const order = {
      customer: 'a',
      title: '',
      get name() {
        return names[order.customer]
      },
    }
    removeVariable('order')
    await showPage(
      `<zov:control id="control" value="#{order.name}">
      <zov:setPropertyListener from="b" to="#{order.customer}"/>
      <zov:setPropertyListener from="#{order.name}" to="#{order.title}"/>
    </zov:control>`,
      { beans: { order } },
    )
    await vi.waitFor(() => expect(node().getAttribute('value')).toBe('Ann'))
    await processZovEvent(node(), 'action')
    expect(order.title).toBe('Ben')
  },
)

test('with batch processing, a bean receives its own record instead of a copy', async () => {
  modes.useBatchProcessing = true
  await getElValue('#{order.customer}')
  await processZovEvent(node(), 'choose')
  expect(container.read('#{order.payer}')).toBe(container.read('#{order.customer}'))
})

test('an event covers the page at once, or only when it takes long', async () => {
  hideLoadingIndicatorOnlyIfFirstTime()
  const isCovered = () => document.body.ariaBusy === 'true'
  const action = processZovEvent(node(), 'action')
  expect(isCovered()).toBe(true)
  await action
  container.delay = 20
  processZovEvent(node(), 'valueChange', 'value', 'two tickets', null, 'whenLate')
  expect(isCovered()).toBe(false)
  const waiting = processZovEvent(node(), 'action')
  expect(isCovered()).toBe(true)
  await waiting
  container.delay = 2000
  const change = processZovEvent(node(), 'valueChange', 'value', 'three tickets', null, 'whenLate')
  expect(isCovered()).toBe(false)
  await expect.poll(isCovered, { timeout: 3000 }).toBe(true)
  await change
  await expect.poll(isCovered).toBe(false)
})

test('a new value is written before its listeners run', async () => {
  container.delay = 20
  await processZovEvent(node(), 'valueChange', 'value', 'three tickets', new ValueChangeEvent('two', 'three'))
  expect(container.requests.map(({ method }) => method)).toEqual(['setValue', 'evaluateMethodExpression'])
  expect(calls[0]).toContain('ValueChangeEvent')
  expect(node().getAttribute('value')).toBe('three tickets')
})

test('restores the previous value when writing to the model fails', async () => {
  container.failNext('setValue')
  await processZovEvent(node(), 'valueChange', 'value', 'three tickets')
  expect(node().getAttribute('value')).toBe('two tickets')
  expect(getLocalValue('#{order.draft}')).toBe('two tickets')
})

test('does not copy a value that cannot be read', async () => {
  await processZovEvent(node(), 'copy', null, null)
  expect(container.requests.map(({ method }) => method)).toEqual(['getValue'])
  expect(container.read('#{order.final}')).toBe('')
})

test.each(['evaluateMethodExpression', 'processBatchRequests'])(
  'a value stays stored when its listeners fail: %s',
  async method => {
    vi.spyOn(console, 'log').mockImplementation(() => {})
    modes.useBatchProcessing = method === 'processBatchRequests'
    container.failNext(method)
    const event = processZovEvent(node(), 'valueChange', 'value', 'three tickets')
    expect(await outcomeOf(event)).toEqual({ isStored: true, isDone: false })
  },
)

test('an event ends even if its requests wait in the batch of a script', async () => {
  startBatchRequest()
  onTestFinished(() => flushBatchRequest(false, null))
  expect(await outcomeOf(processZovEvent(node(), 'copy'))).toEqual({ isStored: true, isDone: false })
})

test.each([
  ['next', false],
  ['__back', true],
  ['_BACK_BUTTON:', true],
])('while a text cannot be stored, a command with the outcome %s acts: %s', async (outcome, acts) => {
  await showPage(`<zov:control id="control" action="${outcome}"/><zov:control id="field"/>`)
  const field = $('#field').data('zovNode')
  const fail = () => noteUnsent(field, fail)
  fail()
  expect(await outcomeOf(processZovEvent(node(), 'action'))).toMatchObject({ isDone: acts })
})
