import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Container, startContainer } from '../../container/index.ts'
import { getContextId, getContextPageDef, setContext } from './binding-context.ts'
import { askInOrder, flushBatchRequest, startBatchRequest } from './channel-batch.ts'
import { containerUtilities } from './container-utilities.ts'
import { addErrorHandler, logError, removeErrorHandler } from './error-handlers.ts'
import { getValue } from './get-value.ts'

let container: Container
const handler = vi.fn()

beforeEach(() => {
  container = startContainer({
    beans: { a: 1 },
    features: [{ id: 'crm', name: 'Customers', root: 'crm', file: 'feature.zov' }],
  })
  removeErrorHandler(logError)
  addErrorHandler(handler.mockClear())
})

afterEach(() => vi.unstubAllGlobals())

test('the requests of a batch are sent as one, and the flush receives their responses', async () => {
  const placeholder = vi.fn()
  startBatchRequest()
  expect(startBatchRequest).toThrow('Batch Request already started.')
  getValue('#{a}', placeholder)
  containerUtilities.getFeatureById('crm', placeholder, null)
  containerUtilities.getFeatureById('missing', placeholder, null)
  expect(placeholder).toHaveBeenCalledTimes(3)
  expect(placeholder).toHaveBeenLastCalledWith(expect.anything(), { '.deferred': true })
  expect(container.requests).toEqual([])

  const answers = await new Promise<any>((resolve, reject) =>
    flushBatchRequest(false, (_, answers) => resolve(answers), reject),
  )
  expect(container.requests).toMatchObject([
    { method: 'processBatchRequests', params: [false, { length: 3 }] },
  ])
  expect(answers[0][0]).toMatchObject({ name: '#{a}', value: 1 })
  expect(answers[1]).toMatchObject({ name: 'Customers' })
  expect(handler).toHaveBeenCalledOnce()
  expect(handler.mock.lastCall?.[1]).toMatchObject({ '.exception': true })
})

test('an empty batch is closed without a request', () => {
  const [success, failed] = [vi.fn(), vi.fn()]
  startBatchRequest()
  flushBatchRequest(false, success, failed)
  flushBatchRequest(false, success)
  flushBatchRequest(false, success, failed)
  expect([success.mock.calls.length, failed.mock.calls.length]).toEqual([1, 1])
  expect(container.requests).toEqual([])
  expect(() => (flushBatchRequest as any)()).toThrow('Wrong number of arguments')
})

test('without a channel the flush fails, and the requests stay in the batch', () => {
  const failed = vi.fn()
  startBatchRequest()
  getValue('#{b}', null)
  vi.stubGlobal('container', undefined)
  flushBatchRequest(false, null, failed)
  expect(failed).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
  flushBatchRequest(true, null, null, true)
  expect(container.requests).toMatchObject([{ params: [true, [{ params: [['#{b}', '#{b}']] }]] }])
})

const askThrice = () =>
  new Promise<unknown[]>(resolve =>
    askInOrder(
      () => {
        setContext('p', null, null)
        getContextPageDef(null, null)
        setContext('q', null, null)
      },
      (...outcome) => resolve(outcome),
    ),
  )

test('requests sent in order stop at the first failure, which is reported once', async () => {
  expect(await askThrice()).toEqual([3])
  expect(container.requests).toMatchObject([{ params: [true, { length: 3 }] }])

  container.failNext('getContextPageDef', new Error('No.'))
  expect(await askThrice()).toMatchObject([1, { message: 'No.' }])
  expect(handler).toHaveBeenCalledOnce()
  expect(handler.mock.lastCall?.[0]).toMatchObject({ method: 'getContextPageDef' })
  expect(await new Promise(resolve => getContextId((_, id) => resolve(id), null))).toBe('p')

  container.failNext('processBatchRequests')
  expect(await askThrice()).toMatchObject([0, { message: 'The call failed.' }])
  expect(handler).toHaveBeenCalledTimes(2)
})

test('a response that omits empty results is not a failure', async () => {
  const { invoke } = container.channel
  vi.spyOn(container.channel, 'invoke').mockImplementation((time, request, success, failed) =>
    invoke(
      time,
      request,
      success.map(callback => (asked, answers) => callback(asked, (answers as []).slice(0, 1))),
      failed,
    ),
  )
  expect(await askThrice()).toEqual([3])
})

test('within an open batch, requests sent in order are reported as done immediately', async () => {
  startBatchRequest()
  expect(await askThrice()).toEqual([3])
  flushBatchRequest(false, null)
  expect(container.requests).toMatchObject([{ params: [false, [{ method: 'processBatchRequests' }]] }])
})
