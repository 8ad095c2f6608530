import { level } from '../core/logging.ts'
import { stringify } from '../core/values.ts'
import { isCall } from '../expression/expression.ts'
import { isFragment } from '../expression/fragments.ts'
import { evaluate, parse } from '../expression/parser.ts'
import { ValueReference } from '../expression/value-reference.ts'
import { context } from './context.ts'
import { notifyErrorHandlers } from './error-handlers.ts'
import { log } from './log.ts'

/**
 * The terms that local reads found missing since the get-value batch was opened, each with the names by which listeners
 * know it. An expression with a method call is read as a whole, but it is known by the terms in it.
 */
let batch: Map<string, readonly string[]> | undefined

/**
 * The responses for terms that cannot be cached: the results of method calls, and null for terms that the Java layer
 * could not resolve. Updates that follow a response read them here, instead of requesting them again and again.
 */
const answers = new Map<string, Answer>()

interface Answer {
  value: unknown
  /** Whether the value could not be read: it is null for now, and requested again once the Java layer sends anything. */
  isUnread: boolean
  /** Whether the model has changed since the request. Whoever reads the value also requests it again. */
  isOutdated: boolean
}

export function openBatch(): boolean {
  if (batch) return false
  batch = new Map()
  return true
}

/** Returns the terms of the open batch as expressions. */
export function batchedExpressions(): string[] | undefined {
  return batch && [...batch.keys()].map(term => `#{${term}}`)
}

/** Closes the batch and returns its terms in order, each with the names by which listeners know it. */
export function takeBatch(): [term: string, names: readonly string[]][] | undefined {
  const taken = batch && [...batch].sort(([one], [other]) => (one < other ? -1 : 1))
  batch = undefined
  return taken
}

/**
 * Called when an expression cannot be evaluated from the cache. While a batch is open, adds the missing terms to it. If
 * all of them have already been requested, returns the value. If the text cannot be parsed, returns the exception.
 */
export function collectMissingTerms(expression: string): unknown {
  if (!batch) return undefined
  try {
    const missing = termsOf(expression).filter(isMissing)
    for (const term of missing) {
      if (answers.get(term)?.isOutdated === false) continue
      const message = `we currently do not have term: #{${term}} cached, adding to the batch.`
      log(level.FINER, 'getLocalValue', message)
      batch.set(term, isCall(term) ? [term, ...parse(expression).dependencies()] : [term])
    }
    return missing.every(term => answers.has(term)) ? evaluateAnswered(expression) : undefined
  } catch (exception) {
    notifyErrorHandlers(expression, exception)
    return exception
  }
}

/** Evaluates an expression when there is nothing left to request. Values that are still missing are null. */
function evaluateAnswered(expression: string): unknown {
  const whole = wholeOf(expression)
  if (answers.has(whole)) return answers.get(whole)!.value ?? null
  context.isAnswered = true
  try {
    return evaluate(context, expression) ?? null
  } finally {
    context.isAnswered = false
  }
}

/** Keeps a response until something changes, unless it has been cached. */
export function noteAnswer(term: string, answer: Answer): void {
  if (isMissing(term)) answers.set(term, answer)
}

/** Whether an expression is null only because it could not be read. */
export function isUnread(expression: string): boolean {
  return termsOf(expression).some(term => answers.get(term)?.isUnread)
}

/** Whether the model has changed since the methods in an expression were called. Their new results are on their way. */
export function isOutdated(expression: string): boolean {
  return termsOf(expression).some(term => answers.get(term)?.isOutdated)
}

/**
 * Returns the value of an expression that calls methods, if the Java layer has returned all results since the last
 * change. Otherwise returns undefined, and requests nothing.
 */
export function getAnsweredValue(expression: string): unknown {
  try {
    const found = termsOf(expression)
      .filter(isMissing)
      .map(term => answers.get(term))
    const isAnswered = found.every(answer => answer && !answer.isUnread && !answer.isOutdated)
    return isAnswered ? evaluateAnswered(expression) : undefined
  } catch {
    return undefined
  }
}

/** The collections with rows that could not be fetched. */
const incomplete = new Set<string>()

/** Notes that rows could not be fetched. They, too, are requested again once the Java layer sends anything. */
export function noteMissingRows(collection: string): void {
  incomplete.add(collection)
}

/** The number of changes so far. */
let changes = 0

/** Called when something has changed. Discards the kept responses, and returns the terms to request again. */
export function forgetAnswers(): string[] {
  const unread = takeUnread()
  answers.clear()
  changes++
  return unread
}

/** Returns a function that tells whether anything has changed since. */
export function watchChanges(): () => boolean {
  const before = changes
  return () => changes !== before
}

/** Called when the Java layer has sent something. Returns the terms that could not be read, to request them again. */
export function takeUnread(): string[] {
  const unread = [...answers].filter(([, { isUnread }]) => isUnread).map(([term]) => term)
  for (const term of unread) answers.delete(term)
  unread.push(...incomplete)
  incomplete.clear()
  return unread
}

/** Returns the text of all values in an expression, except the results of methods. */
export function readInputs(expression: string): string {
  const paths = parse(expression)
    .dependencies()
    .filter(term => !isCall(term))
  return stringify(paths.map(path => (isMissing(path) ? null : evaluate(context, `#{${path}}`))))
}

/** Returns the terms that have to be requested for the value of an expression. */
function termsOf(expression: string): string[] {
  const terms = parse(expression).dependencies()
  // An element is only cached with the list or record that holds it.
  const holders = terms.flatMap(term => holderOf(term) ?? []).filter(path => !isKnownInPart(path))
  // Only the Java layer can call methods, so it has to evaluate the whole expression.
  const whole = terms.some(isCall) ? [wholeOf(expression)] : []
  return [...terms, ...holders, ...whole]
}

/** Whether a value with an index has gone, because what held it is cached by now and does not have it. */
export function hasGone(term: string): boolean {
  const holder = holderOf(term)
  return holder !== undefined && !isMissing(holder)
}

/** Returns the path to the list or record that holds a value with an index. */
function holderOf(term: string): string | undefined {
  return /^([^[(]+)\[/.exec(term)?.[1]
}

function isKnownInPart(path: string): boolean {
  try {
    return isFragment(new ValueReference(context, path, false).resolve())
  } catch {
    return false
  }
}

/** Returns the text of the expression in the form that the Java layer understands, without "#{" and "}". */
function wholeOf(expression: string): string {
  return parse(expression).toContextFreeExpression().slice(2, -1)
}

function isMissing(term: string): boolean {
  try {
    evaluate(context, `#{${term}}`)
    return false
  } catch {
    return true
  }
}
