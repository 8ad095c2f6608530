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
  /** Returns at once and later calls the callbacks of one of the lists. */
  invoke(timeout: number, request: ChannelRequest, success: Callback[], failed: Callback[]): void
}

/** While the queue exists, requests join it instead of being sent. */
export const channelBatch: { queue: ChannelRequest[] | undefined } = { queue: undefined }

/** How long the container is to wait for the Java layer, in milliseconds. */
const TIMEOUT = 10_000

/** How long the page waits for the container, which may have lost the request. */
export const PATIENCE = 3 * TIMEOUT

const NAME = 'tavo.qv.internal.VMChannel.nonBlockingCall'

const outcomes = new WeakMap<ChannelRequest, (answer: unknown) => void>()

/** What is heard of a request that has failed. */
export const FAILED = { '.exception': true }

/**
 * Has somebody hear what becomes of a request before its callbacks do: also of one that waits in a batch, and once more
 * when the answer comes after the page has given up.
 */
export function whenAnswered(request: ChannelRequest, hear: (answer: unknown) => void): void {
  outcomes.set(request, hear)
}

export function tellOutcome(request: ChannelRequest, answer: unknown): void {
  outcomes.get(request)?.(answer)
}

/** Carries requests to the Java layer, or into the open batch. */
export class VMChannel {
  constructor(context: JavaScriptContext) {
    const functions = context.getFunctionMapper()
    functions.setFunction('VMChannel', 'blockingCall', this.blockingCall)
    functions.setFunction('VMChannel', 'nonBlockingCall', this.nonBlockingCall)
  }

  blockingCall(): never {
    throw new UnsupportedOperationException('blocking calls are not supported in this version')
  }

  /** Never throws: every failure reaches the error handlers, then the callbacks. */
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

/** The steps for an answer: the Java layer may also send an exception as one. */
function byAnswer(success: Callback[], failed: Callback[]): Callback[] {
  const when = (isFailure: boolean) => (callback: Callback) => (request: unknown, answer: unknown) => {
    if (isException(answer) === isFailure) callback(request, answer)
  }
  return [...success.map(when(false)), ...failed.map(when(true))]
}

/**
 * A request that is not answered in time has failed, so that nobody waits for ever. A later answer is dropped, and so is
 * a second one.
 */
function withinPatience(
  request: ChannelRequest,
  success: Callback[],
  failed: Callback[],
): [success: Callback[], failed: Callback[]] {
  /** Those who have been told, or are being told. */
  let told: Callback[] | undefined
  let waited = 0
  // In rounds: a phone that has slept finds one of them over, and has the answer before the last.
  const rounds = setInterval(() => {
    waited += TIMEOUT
    if (waited < PATIENCE) return
    clearInterval(rounds)
    told = []
    callAll(failed, request, new NotAnsweredException())
  }, TIMEOUT)
  const once = (callbacks: Callback[]) =>
    callbacks.map(callback => {
      let isCalled = false
      return (asked: unknown, response: unknown) => {
        clearInterval(rounds)
        told ??= callbacks
        if (told !== callbacks || isCalled) return
        isCalled = true
        callback(asked, response)
      }
    })
  return [once(success), once(failed)]
}

/** Whether the native container offers the message channel to the Java layer. */
export function isJavaAvailable(): boolean {
  return Boolean(nativeChannel())
}

function nativeChannel(): Partial<NativeChannel> | undefined {
  return (globalThis as any).container?.internal?.device?.integration?.vmchannel
}
