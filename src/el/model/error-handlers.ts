import { Framework, level } from '../core/logging.ts'
import { getInfoString, logInfoResource, TAVOInfoBundleName } from '../core/message-bundles.ts'
import { perf } from '../core/perf.ts'
import { isException, isType, stringify } from '../core/values.ts'
import { asList } from './callbacks.ts'
import type { NameValuePair } from './protocol.ts'
import { requestText } from './request-text.ts'
import { timed } from './timed.ts'

/**
 * Called for failed requests and for the failed parts of responses. The first argument is the request, or the text of
 * the expression that failed; the second is the exception.
 */
export type ErrorHandler = (request: any, exception: any) => void

/** A set, so that no handler is skipped when one removes itself while it is called. */
const handlers = new Set<ErrorHandler>([logError])

/** Returns the handlers in the order in which they are called. */
export function errorHandlers(): ErrorHandler[] {
  return [...handlers]
}

export function addErrorHandler(handler: ErrorHandler): void {
  handlers.add(handler)
}

export function removeErrorHandler(handler: ErrorHandler): void {
  handlers.delete(handler)
}

/** The default handler, which logs every error. */
export function logError(request: unknown, exception: unknown): void {
  const texts = [requestText(request), stringify(exception)]
  const message = getInfoString(TAVOInfoBundleName, 'MSG_ERROR_IN_REQUEST', ...texts)
  perf.snapshot('tavo.qv.internal.logError', message ?? undefined)
  Framework.logp(level.SEVERE, 'tavo.qv.internal', 'logError', message)
}

export function notifyErrorHandlers(request: unknown, exception: any): void {
  const name = 'tavo.qv.internal.api.notifyErrorHandlers'
  if (exception === undefined || exception === null || exception['.deferred'] === true) return
  timed(`${name}.callback`, undefined, () => {
    let position = 0
    for (const handler of handlers) {
      try {
        timed(`${name}.callback${position++}`, undefined, () => handler(request, exception))
      } catch (error) {
        logInfoResource(TAVOInfoBundleName, level.SEVERE, name, 'MSG_ERROR_CALLING_ERROR_HANDLERS', error)
      }
    }
  })
}

/**
 * A success callback for responses that are lists of pairs. Passes the failed pairs to the error handlers, each only
 * once: a response contains an expression twice if the expression is its own only term.
 */
export function nvpSimulatedErrors(_request: unknown, answer: unknown): void {
  const name = 'tavo.qv.internal.api.nvpSimulatedErrors'
  const items = asList<any>(answer)
  const told = new Set<string>()
  timed(name, items.length, () => {
    items.forEach((item, index) => {
      if (isPair(item)) {
        if (item['.exception'] !== true || told.has(item.name)) return
        told.add(item.name)
        const text = stringify(item.value)
        perf.snapshot(`this is an exception: ${text}`)
        timed(`${name} ${index}`, text, () => notifyErrorHandlers(item.name, item.value))
      } else if (Framework.isLoggable(level.FINER)) {
        const message = `response element ${index} was not of type NameValuePair - ${stringify(item)}`
        Framework.logp(level.FINER, 'tavo.qv.internal.api', 'nvpSimulatedErrors', message)
      }
    })
  })
}

/** A success callback for the response to a channel batch, which has one item for each request. */
export function arraySimulatedErrors(request: unknown, answer: unknown): void {
  const name = 'tavo.qv.internal.api.arraySimulatedErrors'
  const items = asList<any>(answer)
  const [batch] = asList(request)
  timed(name, items.length, () => {
    items.forEach((item, index) => {
      if (isPair(asList(item)[0])) nvpSimulatedErrors(batch, item)
      else if (isException(item)) {
        timed(`${name} ${index}`, stringify(item), () => notifyErrorHandlers(batch, item))
      }
    })
  })
}

/** A success callback for callers that handle the failed parts of the response themselves. */
export function nvpEatErrors(): void {
  Framework.logp(level.FINER, 'tavo.qv.internal.api', 'nvpEatErrors', 'eat standard errors')
}

function isPair(item: unknown): item is NameValuePair {
  return isType(item, 'NameValuePair')
}
