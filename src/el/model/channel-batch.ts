import { ELException } from '../core/exceptions.ts'
import { perf } from '../core/perf.ts'
import { asList, type Callbacks, callAll, callbackList } from './callbacks.ts'
import { channelBatch, FAILED, isJavaAvailable, tellOutcome } from './channel.ts'
import { arraySimulatedErrors, nvpEatErrors } from './error-handlers.ts'
import { askModel } from './java-layer.ts'
import type { ChannelRequest } from './protocol.ts'

const FLUSH = 'tavo.qv.util.flushBatchRequest'

/**
 * Opens the channel batch: from now on every request to the Java layer waits in it. The callbacks of such a request
 * get a placeholder at once; its answer reaches those of the flush alone.
 */
export function startBatchRequest(): void {
  if (channelBatch.queue) throw new ELException('Batch Request already started.')
  channelBatch.queue = []
}

/**
 * Sends the waiting requests as one and closes the batch. The success callbacks get the list of answers. Without a
 * batch or a channel the failure callbacks are called, with nothing.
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
  // Requests without an answer have failed, or come after one that has.
  const tellEach = (answers: unknown) => {
    const list = asList(answers)
    for (const [at, request] of requests.entries()) {
      tellOutcome(request, at in list ? list[at] : FAILED)
    }
  }
  perf.snapshot(FLUSH, `batch request contains ${requests.length} requests.`)
  askModel('processBatchRequests', [abortOnError, requests], tellEach, answered, failure)
}
