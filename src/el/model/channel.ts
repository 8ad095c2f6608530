import {
  NoChannelAvailableException,
  NotAnsweredException,
  UnsupportedOperationException,
} from '../core/exceptions.ts'
import { Framework, level } from '../core/logging.ts'
import { perf } from '../core/perf.ts'
import { isException } from '../core/values.ts'
import { type Callback, type Callbacks, callAll, callbackList } from './callbacks.ts'
import type { JavaScriptContext } from './context.ts'
import { errorHandlers } from './error-handlers.ts'
import type { ChannelRequest } from './protocol.ts'

/** What the native container provides to reach the Java layer. */
interface NativeChannel {
  /** Returns immediately, and later calls the callbacks of one of the lists. */
  invoke(timeout: number, request: ChannelRequest, success: Callback[], failed: Callback[]): void
}

/** While the queue exists, requests are added to it instead of being sent. */
export const channelBatch: { queue: ChannelRequest[] | undefined } = { queue: undefined }

/** How long the container should wait for the Java layer, in milliseconds. */
export const TIMEOUT = 10_000

/** How long the page waits for the container, which may have lost the request. */
export const PATIENCE = 3 * TIMEOUT

const NAME = 'tavo.qv.internal.VMChannel.nonBlockingCall'

const outcomes = new WeakMap<ChannelRequest, (answer: unknown) => void>()

/** The outcome that is reported for a failed request. */
export const FAILED = { '.exception': true }

/**
 * Registers a listener for the outcome of a request. It is called before the callbacks of the request, also for a
 * request in a batch, and called again if the response arrives after the page has given up.
 */
export function whenAnswered(request: ChannelRequest, hear: (answer: unknown) => void): void {
  outcomes.set(request, hear)
}

export function tellOutcome(request: ChannelRequest, answer: unknown): void {
  outcomes.get(request)?.(answer)
}

/** Sends requests to the Java layer, or adds them to the open batch. */
export class VMChannel {
  constructor(context: JavaScriptContext) {
    const functions = context.getFunctionMapper()
    functions.setFunction('VMChannel', 'blockingCall', this.blockingCall)
    functions.setFunction('VMChannel', 'nonBlockingCall', this.nonBlockingCall)
  }

  blockingCall(): never {
    throw new UnsupportedOperationException('blocking calls are not supported in this version')
  }

  /** Never throws: every failure is passed to the error handlers, then to the callbacks. */
  nonBlockingCall(request: ChannelRequest, success: Callbacks, failed: Callbacks): void {
    if (channelBatch.queue) {
      perf.snapshot(NAME, 'appending request on the batch request.')
      const message = 'appending request on the batch request - actual request is being defered.'
      Framework.logp(level.FINER, 'tavo.qv.internal.VMChannel', 'nonBlockingCall', message)
      channelBatch.queue.push(request)
      callAll(callbackList(success), request, { '.deferred': true })
      return
    }
    const operation = `${request.classname}:${request.method}`
    const stop = () => perf.stop(NAME, operation)
    const hear = (_asked: unknown, answer: unknown) => tellOutcome(request, answer)
    const hearOfFailure = () => tellOutcome(request, FAILED)
    const [inTime, failureSteps] = withinPatience(
      request,
      [stop, ...callbackList(success)],
      [hearOfFailure, stop, ...errorHandlers(), ...callbackList(failed)],
    )
    const successSteps = [hear, ...inTime]
    perf.start(NAME, operation)
    try {
      const channel = nativeChannel()
      if (typeof channel?.invoke !== 'function') throw new NoChannelAvailableException()
      channel.invoke(TIMEOUT, request, byAnswer(successSteps, failureSteps), failureSteps)
    } catch (error) {
      callAll(failureSteps, request, error)
    }
  }
}

/** Returns the callbacks for a response. A response may also be an exception, which counts as a failure. */
function byAnswer(success: Callback[], failed: Callback[]): Callback[] {
  const when = (isFailure: boolean) => (callback: Callback) => (request: unknown, answer: unknown) => {
    if (isException(answer) === isFailure) callback(request, answer)
  }
  return [...success.map(when(false)), ...failed.map(when(true))]
}

/** Fails a request without a response in time, so that no caller waits forever. Ignores late and repeated responses. */
function withinPatience(
  request: ChannelRequest,
  success: Callback[],
  failed: Callback[],
): [success: Callback[], failed: Callback[]] {
  /** The callbacks that have been called, or are being called. */
  let told: Callback[] | undefined
  const stopWaiting = afterPatience(() => {
    told = []
    callAll(failed, request, new NotAnsweredException())
  })
  const once = (callbacks: Callback[]) =>
    callbacks.map(callback => {
      let isCalled = false
      return (asked: unknown, response: unknown) => {
        stopWaiting()
        told ??= callbacks
        if (told !== callbacks || isCalled) return
        isCalled = true
        callback(asked, response)
      }
    })
  return [once(success), once(failed)]
}

/**
 * Calls a function when the container has had enough time to respond. Returns a function that cancels this. The time is
 * counted in several rounds because it passes while the phone sleeps. When the phone wakes up, only one round is over,
 * and the response can still arrive before the last one.
 */
export function afterPatience(giveUp: () => void): () => void {
  let waited = 0
  const rounds = setInterval(() => {
    waited += TIMEOUT
    if (waited < PATIENCE) return
    clearInterval(rounds)
    giveUp()
  }, TIMEOUT)
  return () => clearInterval(rounds)
}

/** Whether the native container offers the message channel to the Java layer. */
export function isJavaAvailable(): boolean {
  return Boolean(nativeChannel())
}

function nativeChannel(): Partial<NativeChannel> | undefined {
  return (globalThis as any).container?.internal?.device?.integration?.vmchannel
}
