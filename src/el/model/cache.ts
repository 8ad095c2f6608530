import { ELException } from '../core/exceptions.ts'
import { Framework, level } from '../core/logging.ts'
import { perf } from '../core/perf.ts'
import { resolvePath } from '../expression/evaluation.ts'
import { isNullMarker } from '../expression/members.ts'
import { evaluate, parse } from '../expression/parser.ts'
import { JavaScriptExpressionFactory } from '../expression/value-expression.ts'
import { asList, type Callback, type Callbacks, callAll, callbackList } from './callbacks.ts'
import { context } from './context.ts'
import { log, logMessage } from './log.ts'
import { collectMissingTerms } from './missing-terms.ts'
import type { NameValuePair } from './protocol.ts'

const SET_LOCAL_VALUE = 'tavo.qv.el.setLocalValue'

const expressions = new JavaScriptExpressionFactory()

/**
 * Returns the cached value of an expression, or undefined if a part of it is not cached. While a get-value batch is
 * open, missing terms are added to it, and terms that the Java layer could not resolve are null.
 */
export function getLocalValue(expression: string): any {
  perf.snapshot('tavo.qv.el.getLocalValue', expression)
  try {
    return evaluate(context, expression)
  } catch {
    if (Framework.isLoggable(level.FINER)) {
      log(level.FINE, 'getLocalValue', `unable to resolve '${expression}' locally.`)
    }
    return collectMissingTerms(expression)
  }
}

/** Writes values to the cache only. The callbacks run before the function returns. */
export function setLocalValue(
  pairs: NameValuePair | NameValuePair[],
  success: Callbacks<NameValuePair[], NameValuePair[]>,
  failed: Callbacks<NameValuePair[], unknown>,
): void
export function setLocalValue(base: unknown, property: string | number, value: unknown): void
export function setLocalValue(...args: unknown[]): void {
  const [target, second, third] = args
  try {
    if (args.length !== 3) throw new ELException('Wrong number of arguments')
    if (isProperty(second)) setProperty(target, second, third)
    else writePairs(asList(target) as NameValuePair[], writePair, callbackList(second), callbackList(third))
  } catch (exception) {
    logMessage(level.SEVERE, SET_LOCAL_VALUE, 'MSG_EXCEPTION', exception)
  }
}

/** Distinguishes the two signatures of the value functions: the second argument is either a property or callbacks. */
export function isProperty(argument: unknown): argument is string | number {
  return typeof argument === 'string' || typeof argument === 'number'
}

/** Writes a property through the resolvers. */
export function setProperty(base: unknown, property: string | number, value: unknown): void {
  context.getELResolver().setValue(context, base, property, value)
  perf.snapshot('context.getELResolver().setValue', property)
}

/** Writes the pairs in order and stops at the first failure. The callbacks run before the function returns. */
export function writePairs(
  pairs: NameValuePair[],
  write: (pair: NameValuePair) => void,
  success: Callback[],
  failed: Callback[],
): void {
  try {
    for (const pair of pairs) write(pair)
  } catch (exception) {
    logMessage(level.SEVERE, SET_LOCAL_VALUE, 'MSG_SET_LOCAL_VALUE_FAILED', exception)
    try {
      for (const callback of failed) callback(pairs, exception)
    } catch (error) {
      logMessage(level.SEVERE, SET_LOCAL_VALUE, 'MSG_SET_LOCAL_VALUE_FAILED_CB', error)
    }
    log(level.FINE, 'setLocalValue', 'set local value failed callback has been executed.')
    return
  }
  const calling = 'set local value is now complete and now calling the success callback(s)'
  log(level.FINE, 'setLocalValue', calling)
  callAll(success, pairs, pairs, (error, index) =>
    logMessage(level.SEVERE, SET_LOCAL_VALUE, 'MSG_SET_LOCAL_VALUE_SUCCESS_CB_FAILED', index, error),
  )
  const called = `set local value is now complete and ${success.length} success callback has been executed.`
  log(level.FINE, 'setLocalValue', called)
}

/** Writes a value and creates the missing records on its path. References and transient values are not cached. */
export function writePair(pair: NameValuePair): void {
  if (!isCacheable(pair)) return
  const { name, value } = pair
  expressions.createValueExpression(context, name).setValue(context, value)
  perf.snapshot(SET_LOCAL_VALUE, name)
  log(level.FINE, 'setLocalValue', `tavoqv- setting local value : ${name}`)
}

/**
 * Does the same as {@link writePair}, and returns a function that restores the previous value and removes the records
 * that were created. The function does nothing if another value has been written there since.
 */
export function coverPair(pair: NameValuePair): () => void {
  if (!isCacheable(pair)) return () => {}
  const names = parse(pair.name).placeKeys(context)!
  const paths = names.map((_, index) => names.slice(0, index + 1))
  const place = findPlace(paths.find(path => !isRecord(findPlace(path)?.read())) ?? names)!
  const before = place.read()
  writePair(pair)
  const written = place.read()
  return () => {
    if (place.read() === written) place.write(before)
  }
}

function isRecord(value: unknown): boolean {
  return typeof value === 'object' && value !== null && !isNullMarker(value)
}

function isCacheable(pair: NameValuePair): boolean {
  const { name, value } = pair
  const isReference = carries(pair, '.valueref') || carries(value, '.valueref')
  if (isReference || carries(value, '.transient')) {
    const kind = isReference ? 'value reference' : 'transient'
    perf.snapshot(SET_LOCAL_VALUE, `${kind} property ignored - ${name}`)
    log(level.FINE, 'setLocalValue', `tavoqv- not caching '${name}' because it is ${kind}.`)
    return false
  }
  // Every member of null is known to be null. Caching the member as null would replace its owner with a record.
  return !(isNullMarker(value) && (isKnownNull(name) || isBeyondList(name)))
}

/** A place in the cache. */
export interface Place {
  /** Returns undefined if there is no value. */
  read(): unknown
  write(value: unknown): void
}

/** Returns the place of a value in the cache, or undefined if the record or list that holds the value is not cached. */
export function findPlace(names: readonly string[]): Place | undefined {
  const name = names.at(-1)!
  const resolver = context.getELResolver()
  try {
    // Root variables are not held by a record.
    const holder = names.length > 1 ? resolvePath(names.slice(0, -1), context, '') : null
    if (names.length > 1 && !isRecord(holder)) return undefined
    return {
      read() {
        try {
          return resolver.getValue(context, holder, name)
        } catch {
          return undefined
        }
      },
      write(value) {
        if (value !== undefined) setProperty(holder, name, value)
        else if (holder === null) removeVariable(name)
        else Reflect.deleteProperty(holder as object, name)
      },
    }
  } catch {
    return undefined
  }
}

function isKnownNull(expression: string): boolean {
  try {
    const value = evaluate(context, expression) ?? null
    return value === null || isNullMarker(value)
  } catch {
    return false
  }
}

/** Whether a path leads to or through an element that a list lacks. Caching a value there would add a row to the list. */
function isBeyondList(expression: string): boolean {
  const names = parse(expression).placeKeys(context) ?? []
  return names.some((name, at) => {
    const list = at > 0 && findPlace(names.slice(0, at))?.read()
    return Array.isArray(list) && !Object.hasOwn(list, name)
  })
}

function carries(record: unknown, flag: string): boolean {
  return Object(record)[flag] !== undefined
}

/**
 * Creates or replaces a root variable without notifying the listeners. `place` is the path of the value in the model if
 * the value is an element of a plain list.
 */
export function addVariable(name: string, value: unknown, place?: string): void {
  perf.snapshot('tavo.qv.el.addVariable', name)
  context.setVariable(name, value, place)
}

export function removeVariable(name: string): void {
  perf.snapshot('tavo.qv.el.removeVariable', name)
  context.removeVariable(name)
}

/** A success callback that removes the values of a response from the cache. */
export function purgeCache(_request: unknown, answer: unknown): void {
  log(level.FINER, 'purgeCache', '****** purgeCache ******')
  if (!Array.isArray(answer)) return
  try {
    for (const { name } of answer) {
      removeCacheVariable(name)
      log(level.FINER, 'purgeCache', `purging '${name}' from the cache.`)
    }
  } catch (exception) {
    logMessage(level.WARNING, 'tavo.qv.el.purgeCache', 'MSG_ERROR_PURGING_CACHE', exception)
  }
}

/** Removes the values of expressions from the cache. */
export function removeCache(names: string | readonly string[]): void {
  for (const name of asList(names)) removeCacheVariable(name)
}

/** Sets a cached property to null. Root variables keep their values. */
export function removeCacheVariable(expression: string): void {
  const message = `-----> removing ${expression} from the cache.`
  Framework.logp(level.FINER, 'tavo.qv.internal.el', 'removeCacheVariable', message)
  const { baseObject, propertyName } = expressions
    .createValueExpression(context, expression)
    .getValueReference(context, false)
  if (typeof baseObject === 'object' && baseObject !== null && !Array.isArray(baseObject)) {
    context.getELResolver().setValue(context, baseObject, propertyName, null)
  }
}
