import { afterEach, expect, test, vi } from 'vitest'
import { publish } from '#base'
import { startContainer } from '../../container/index.ts'
import '../publish.ts'
import { channelBatch } from './channel.ts'
import { invokeMethod, ManagedBeanDefinition, setBeanDefinitions } from './index.ts'
import { answer, captureLog } from './test-support.ts'

type Step = (request: unknown, answer: unknown) => void

afterEach(() => {
  channelBatch.queue = undefined
  vi.restoreAllMocks()
})

test('a request consists of class, method and parameters, and is passed to its callbacks', async () => {
  const container = startContainer()
  const success = vi.fn()
  await answer((done, failed) =>
    invokeMethod('a.B', 'c', ['x'], undefined, [success, done], [success, done, failed]),
  )
  const request = { classname: 'a.B', method: 'c', params: [['x'], undefined] }
  expect(success).toHaveBeenCalledWith(request, expect.objectContaining({ '.exception': true }))
  expect(container.requests).toHaveLength(1)
})

test('while a batch is open, requests wait in it', () => {
  const container = startContainer()
  const success = vi.fn()
  channelBatch.queue = []
  invokeMethod('a.B', 'c', success, null)
  const request = { classname: 'a.B', method: 'c', params: [] }
  expect(success).toHaveBeenCalledWith(request, { '.deferred': true })
  expect(channelBatch.queue).toEqual([request])
  expect(container.requests).toEqual([])
})

test('an exception from the native channel is passed to all failure callbacks, even if one throws', () => {
  captureLog()
  const error = new Error('not now')
  const invoke = () => {
    throw error
  }
  publish('container.internal.device.integration', { vmchannel: { invoke } })
  const failed = vi.fn()
  invokeMethod('a.B', 'c', null, [invoke, failed])
  expect(failed).toHaveBeenCalledWith(expect.anything(), error)
})

test('a request without a response fails once, and a late response is ignored', () => {
  captureLog()
  vi.useFakeTimers()
  const calls: ((request: unknown, answer: unknown) => void)[][] = []
  const invoke = (_timeOut: number, _request: unknown, ...steps: typeof calls) => calls.push(...steps)
  publish('container.internal.device.integration', { vmchannel: { invoke } })
  const success = vi.fn()
  const failed = vi.fn()
  invokeMethod('a.B', 'c', success, failed)
  invokeMethod('a.B', 'd', success, null)
  for (const step of calls[2]!) step('d', 'in time')
  vi.advanceTimersByTime(29_000)
  expect(failed).not.toHaveBeenCalled()
  vi.advanceTimersByTime(60_000)
  for (const step of [...calls[0]!, ...calls[1]!]) step('c', 'late')
  expect(failed.mock.calls).toEqual([[expect.anything(), expect.objectContaining({ '.exception': true })]])
  expect(success.mock.calls).toEqual([['d', 'in time']])
  vi.useRealTimers()
})

test('a response that the container delivers twice is handled once', () => {
  const heard: string[] = []
  publish('container.internal.device.integration.vmchannel', {
    invoke(_timeout: number, request: unknown, success: Step[], failure: Step[]) {
      for (const step of [...success, ...success, ...failure]) step(request, 'answer')
    },
  })
  invokeMethod('a.B', 'c', [() => heard.push('one'), () => heard.push('two')], () => heard.push('failed'))
  expect(heard).toEqual(['one', 'two'])
})

test('bean definitions replace those of the Java layer; an empty list needs no Java layer', async () => {
  captureLog()
  const container = startContainer({
    classes: {
      'a.Cart': class {
        items = 2
      },
    },
  })
  const cart = new ManagedBeanDefinition('cart', 'a.Cart', 'application', [])
  await answer((done, failed) => setBeanDefinitions(cart, done, failed))
  expect(container.read('#{cart.items}')).toBe(2)

  publish('container', { internal: undefined })
  expect(await answer((done, failed) => setBeanDefinitions([], done, failed))).toBeNull()
  await expect(answer((done, failed) => setBeanDefinitions(cart, done, failed))).rejects.toMatchObject({
    name: 'NoChannelAvailableException',
  })
})
