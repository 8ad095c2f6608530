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
 * The cached value of an expression, or nothing when the cache cannot answer. While a get-value batch is open, the
 * terms that are missing join it, and what the Java layer has failed to answer is null.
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

/** Writes values into the cache alone. The callbacks run before it returns. */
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

/** Tells the two forms of the value operations apart: callbacks, or their absence, name no property. */
export function isProperty(argument: unknown): argument is string | number {
  return typeof argument === 'string' || typeof argument === 'number'
}

/** Writes a property as the resolvers see it. */
export function setProperty(base: unknown, property: string | number, value: unknown): void {
  context.getELResolver().setValue(context, base, property, value)
  perf.snapshot('context.getELResolver().setValue', property)
}

/** Writes one pair after the other, until one fails. The callbacks run before it returns. */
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

/** Writes one value and creates what its path lacks. References and transient values are not cached. */
export function writePair(pair: NameValuePair): void {
  if (!isCacheable(pair)) return
  const { name, value } = pair
  expressions.createValueExpression(context, name).setValue(context, value)
  perf.snapshot(SET_LOCAL_VALUE, name)
  log(level.FINE, 'setLocalValue', `tavoqv- setting local value : ${name}`)
}

/**
 * Does the same, and answers how to show again what was there, without the records that had to be made: unless others
 * have written there since.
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
  // What is not there has no members: caching that they are null too would make a record of it.
  return !(isNullMarker(value) && isKnownNull(name))
}

/** A place in the cache. */
export interface Place {
  /** Absent when nothing is there. */
  read(): unknown
  write(value: unknown): void
}

/** Where the cache has the value to which the names lead; nothing when it has none of what holds it. */
export function findPlace(names: readonly string[]): Place | undefined {
  const name = names.at(-1)!
  const resolver = context.getELResolver()
  try {
    // A root variable has no holder.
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

function carries(record: unknown, flag: string): boolean {
  return Object(record)[flag] !== undefined
}

/** Makes or replaces a root variable. Nobody is told. The place is the path of the list's element that it stands for. */
export function addVariable(name: string, value: unknown, place?: string): void {
  perf.snapshot('tavo.qv.el.addVariable', name)
  context.setVariable(name, value, place)
}

export function removeVariable(name: string): void {
  perf.snapshot('tavo.qv.el.removeVariable', name)
  context.removeVariable(name)
}

/** Success step of a request: forgets the cached values of the pairs in its answer. */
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

/** Forgets the cached values of expressions. */
export function removeCache(names: string | readonly string[]): void {
  for (const name of asList(names)) removeCacheVariable(name)
}

/** Sets a cached property to null. Root variables stay. */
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
