import { ELException } from '../core/exceptions.ts'
import { perf } from '../core/perf.ts'
import { isException } from '../core/values.ts'
import { asList, type Callbacks, callAll, callbackList } from './callbacks.ts'
import { channelBatch, FAILED, isJavaAvailable, tellOutcome } from './channel.ts'
import { arraySimulatedErrors, notifyErrorHandlers, nvpEatErrors } from './error-handlers.ts'
import { askModel } from './java-layer.ts'
import type { ChannelRequest } from './protocol.ts'

const FLUSH = 'tavo.qv.util.flushBatchRequest'

/**
 * Opens the channel batch, which collects all further requests to the Java layer. The callbacks of these requests are
 * called immediately with a placeholder. The actual responses are only passed to the callbacks of the flush.
 */
export function startBatchRequest(): void {
  if (channelBatch.queue) throw new ELException('Batch Request already started.')
  channelBatch.queue = []
}

/**
 * Sends the collected requests as one and closes the batch. The success callbacks receive the list of responses.
 * Without a batch or a channel, the failure callbacks are called with undefined.
 */
export function flushBatchRequest(
  ...args: [
    abortOnError: boolean | undefined,
    success: Callbacks<ChannelRequest, unknown[]>,
    failed?: Callbacks<ChannelRequest>,
    ignoreErrors?: boolean,
  ]
): void {
  if (args.length < 2 || args.length > 4) throw new ELException('Wrong number of arguments')
  const [abortOnError = false, success, failed, ignoreErrors] = args
  const checkErrors = ignoreErrors === true ? nvpEatErrors : arraySimulatedErrors
  const answered = [checkErrors, ...callbackList(success), () => perf.stop(FLUSH, 'success')]
  const failure = [...callbackList(failed), () => perf.stop(FLUSH, 'failed')]
  const requests = channelBatch.queue
  perf.start(FLUSH)
  if (!requests || (requests.length > 0 && !isJavaAvailable())) {
    callAll(failure, undefined, undefined)
    return
  }
  channelBatch.queue = undefined
  if (requests.length === 0) {
    callAll(answered, undefined, undefined)
    return
  }
  perf.snapshot(FLUSH, `batch request contains ${requests.length} requests.`)
  send(requests, abortOnError, answered, failure)
}

/**
 * Sends the requests that `ask` makes as one, which stops at the first failure. Sent separately, they could be answered
 * in any order. Their callbacks receive placeholders, as in an open batch. `settled` receives the number of requests
 * that succeeded, and the exception if the next one failed.
 */
export function askInOrder(ask: () => void, settled: (done: number, failure?: unknown) => void): void {
  const around = channelBatch.queue
  const requests: ChannelRequest[] = []
  channelBatch.queue = requests
  try {
    ask()
  } finally {
    channelBatch.queue = around
  }
  const answered = (_request: unknown, answers: unknown) => {
    // Only an exception means failure. Most of these requests have no result, so a missing one is normal.
    const list = asList(answers)
    const failed = list.findIndex(isException)
    if (failed < 0) {
      settled(requests.length)
      return
    }
    notifyErrorHandlers(requests[failed], list[failed])
    settled(failed, list[failed])
  }
  send(requests, true, answered, (_request, failure) => settled(0, failure))
}

function send(
  requests: ChannelRequest[],
  abortOnError: boolean,
  success: Callbacks<ChannelRequest>,
  failed: Callbacks<ChannelRequest>,
): void {
  // Requests without a result have failed, or come after one that has.
  const tellEach = (answers: unknown) => {
    const list = asList(answers)
    for (const [at, request] of requests.entries()) {
      tellOutcome(request, at in list ? list[at] : FAILED)
    }
  }
  askModel('processBatchRequests', [abortOnError, requests], tellEach, success, failed)
}
