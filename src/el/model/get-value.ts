import { ELException } from '../core/exceptions.ts'
import { Framework, level } from '../core/logging.ts'
import { perf } from '../core/perf.ts'
import { isException } from '../core/values.ts'
import type { ELExpression } from '../expression/expression.ts'
import { isFragment } from '../expression/fragments.ts'
import { evaluate, parse } from '../expression/parser.ts'
import { ValueReference } from '../expression/value-reference.ts'
import { findPlace, isProperty, setLocalValue } from './cache.ts'
import { asList, type Callback, type Callbacks, callAll, callbackList } from './callbacks.ts'
import { context } from './context.ts'
import { nvpEatErrors, nvpSimulatedErrors } from './error-handlers.ts'
import { askModel } from './java-layer.ts'
import { notifyOfAnswers } from './listeners.ts'
import { log, logMessage } from './log.ts'
import { takeUnread } from './missing-terms.ts'
import { changeSaid, endRequest, isWritten, startRequest, takeAnswer } from './newest.ts'
import type { ChannelRequest, NameValuePair } from './protocol.ts'

const GET_VALUE = 'tavo.qv.el.getValue'

/**
 * Reads the values of expressions: from the cache if it has all of them, else in one request to the Java layer. The
 * callbacks receive the list of pairs. If all values are cached, they run before the function returns.
 */
export function getValue(
  expressions: string | readonly string[],
  success: Callbacks<string[] | ChannelRequest, NameValuePair[]>,
  failed?: Callbacks<string[] | ChannelRequest, unknown>,
  eatErrors?: boolean,
): void
/** Returns the value of a property as the resolvers find it. */
export function getValue(base: unknown, property: string | number): any
export function getValue(...args: unknown[]): unknown {
  if (args.length < 2 || args.length > 4) throw new ELException('Wrong number of arguments')
  const [target, second, failed, eatErrors] = args
  if (isProperty(second)) return getProperty(target, second)
  readValues(asList(target) as string[], callbackList(second), callbackList(failed), eatErrors === true)
}

function getProperty(base: unknown, property: string | number): unknown {
  try {
    perf.snapshot('context.getELResolver().getValue', property)
    return context.getELResolver().getValue(context, base, property)
  } catch (exception) {
    logMessage(level.SEVERE, GET_VALUE, 'MSG_EXCEPTION_RESOLVING', exception, property)
  }
}

function readValues(
  expressions: string[],
  success: Callback[],
  failed: Callback[],
  eatErrors: boolean,
): void {
  perf.start(GET_VALUE)
  try {
    const pairs = readLocally(expressions)
    if (pairs) {
      log(level.FINE, 'getValue', `tavoqv- did not call the server for ${expressions.join(', ')}`)
      perf.stop(GET_VALUE, 'found everything locally')
      callAll(success, expressions, pairs, (error, index) =>
        logMessage(level.SEVERE, GET_VALUE, 'MSG_GETVALUE_SUCCESS_CB_ERROR', index, error),
      )
      return
    }
    const terms = getListOfTerms(expressions).map(term => `#{${context.uncompressReference(term)}}`)
    const names = expressions.map(nameRows)
    const wanted = [...names, ...terms]
    log(level.FINE, 'getValue', `tavoqv- needs to call the server for ${wanted.join(', ')}`)
    const checkErrors = eatErrors ? nvpEatErrors : nvpSimulatedErrors
    const askedNames = new Map(names.map((name, index) => [name, expressions[index]]))
    const restoreNames = (_request: unknown, answer: unknown) => {
      if (!Array.isArray(answer)) return
      for (const pair of answer) pair.name = askedNames.get(pair.name) ?? pair.name
    }
    const stop = () => perf.stop(GET_VALUE, 'success')
    const stopFailed = () => perf.stop(GET_VALUE, 'failed')
    ask(wanted, [checkErrors, stop, restoreNames, ...success], [stopFailed, ...failed])
  } catch (exception) {
    logMessage(level.SEVERE, GET_VALUE, 'MSG_EXCEPTION_RESOLVING', exception, expressions.join(', '))
    perf.stop(GET_VALUE, `exception - ${exception}`)
    callAll(failed, expressions, exception, (error, index) =>
      logMessage(level.SEVERE, GET_VALUE, 'MSG_GETVALUE_FAILED_CB_ERROR', index, error),
    )
  }
}

function ask(names: string[], success: Callback[], failed: Callback[]): void {
  const since = startRequest()
  const hear = (answer: unknown) => {
    if (!Array.isArray(answer)) return endRequest(since)
    // The list is changed in place because the callbacks receive the same one.
    answer.splice(0, answer.length, ...answer.filter(Boolean))
    cachePairs(answer, since)
    endRequest(since)
    const unread = takeUnread()
    if (unread.length > 0) notifyOfAnswers(unread)
  }
  askModel('getValue', [names], hear, success, failed)
}

/**
 * Requests values that are cached, or about to be, because they may be outdated. Notifies the listeners of them. `ended`
 * is called with false if they cannot be read.
 */
export function readAgain(names: string[], ended: (isAnswered: boolean) => void = () => {}): void {
  if (names.length === 0) return
  const answered = [() => ended(true), () => notifyOfAnswers(getListOfTerms(names))]
  ask(names, answered, [() => ended(false)])
}

/** Replaces the row variables of lists and the aliases of rows with full paths. The Java layer knows neither. */
export function nameRows(expression: string): string {
  const parsed = parse(expression)
  const contextFree = parsed.toContextFreeExpression()
  return contextFree === `#{${parsed}}` ? expression : contextFree
}

/** Returns the pairs of all expressions, or undefined if the cache lacks one of them. */
function readLocally(expressions: string[]): NameValuePair[] | undefined {
  try {
    return expressions.map(name => {
      perf.snapshot('evaluating locally', name)
      return { name, value: evaluate(context, name) }
    })
  } catch {
    return undefined
  }
}

/** Returns the terms that the expressions depend on, in the order of the expressions. */
export function getListOfTerms(expressions: string | readonly string[] | undefined): string[] {
  return asList(expressions).flatMap(expression => parse(expression).dependencies())
}

/** Caches the values of a response that is known to be up to date. */
export function cacheResult(_request: unknown, answer: unknown): void {
  const since = startRequest()
  if (Array.isArray(answer)) cachePairs(answer, since)
  endRequest(since)
}

/**
 * Caches the values of a response, except exceptions and the results of combined expressions, whose terms are cached
 * instead. If the cache has a newer value, the response gets that value, or undefined if the value is gone.
 */
function cachePairs(pairs: NameValuePair[], since: number): void {
  const trace = (message: string) =>
    Framework.logp(level.FINER, 'tavo.qv.internal.el', 'cacheResult', message)
  trace(`tavoqv- caching ${pairs.length} values.`)
  const older: NameValuePair[] = []
  changeSaid(() => {
    for (const pair of pairs) {
      if (pair['.exception'] || isException(pair.value)) continue
      pair.value ??= null
      const expression = parse(pair.name)
      const hasPlace = expression.isComplexExpression() ? isLackedByRecord(expression) : expression.isPath()
      if (!hasPlace) {
        trace(`not caching complex expression [${pair.name}].`)
        continue
      }
      const isTaken = takeAnswer(pair.name, since, () => setLocalValue(pair, null, null))
      if (!isTaken) pair.value = undefined
      if (!isTaken || isWritten(pair.name)) older.push(pair)
    }
  })
  for (const pair of older) Object.assign(pair, readLocally([pair.name])?.[0])
}

/**
 * Whether a value with an index is missing from the record that it belongs to, because that is known only in part.
 * Otherwise, the whole list or record is cached. A collection is always missing: records are received without them.
 */
function isLackedByRecord(expression: ELExpression): boolean {
  if (!expression.isPath()) return false
  try {
    const names = expression.placeKeys(context)
    if (names?.at(-1) === 'collectionModel') return findPlace(names.slice(0, -1)) !== undefined
    return isFragment(new ValueReference(context, String(expression), false).baseObject)
  } catch {
    return false
  }
}
