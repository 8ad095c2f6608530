import { level } from '../core/logging.ts'
import { isCall } from '../expression/expression.ts'
import { isFragment } from '../expression/fragments.ts'
import { evaluate, parse } from '../expression/parser.ts'
import { ValueReference } from '../expression/value-reference.ts'
import { context } from './context.ts'
import { notifyErrorHandlers } from './error-handlers.ts'
import { log } from './log.ts'

/** The terms that local reads found missing since the get-value batch was opened. */
let batch: Set<string> | undefined

/**
 * What the Java layer has answered for terms that the cache cannot hold: the results of calls, and null for what it
 * could not answer. The updates that follow an answer read it here, instead of asking for it again without end.
 */
const answers = new Map<string, { value: unknown; isUnread: boolean }>()

export function openBatch(): boolean {
  if (batch) return false
  batch = new Set()
  return true
}

/** What the open batch asks for, as expressions. */
export function batchedExpressions(): string[] | undefined {
  return batch && [...batch].map(term => `#{${term}}`)
}

/** Closes the batch and hands out what it holds. */
export function takeBatch(): string[] | undefined {
  const terms = batch && [...batch].sort()
  batch = undefined
  return terms
}

/**
 * What stands for the value of an expression that the cache lacks. While a batch is open, the missing terms join it;
 * a text that cannot be parsed then gives the exception.
 */
export function collectMissingTerms(expression: string): unknown {
  if (!batch) return undefined
  try {
    const missing = termsOf(expression).filter(isMissing)
    const awaited = missing.filter(term => !answers.has(term))
    for (const term of awaited) {
      const message = `we currently do not have term: #{${term}} cached, adding to the batch.`
      log(level.FINER, 'getLocalValue', message)
      batch.add(term)
    }
    return awaited.length > 0 ? undefined : evaluateAnswered(expression)
  } catch (exception) {
    notifyErrorHandlers(expression, exception)
    return exception
  }
}

/** The value of an expression when nothing is left to ask for: what is missing still is null. */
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

/**
 * Keeps an answer until something changes, unless it has been cached. What could not be read is null for now, and worth
 * another try when the Java layer is heard of again.
 */
export function noteAnswer(term: string, value: unknown, isUnread = false): void {
  if (isMissing(term)) answers.set(term, { value, isUnread })
}

/** Whether an expression is null only because it could not be read. */
export function isUnread(expression: string): boolean {
  return termsOf(expression).some(term => answers.get(term)?.isUnread)
}

/** Collections of which rows could not be fetched. */
const incomplete = new Set<string>()

/** Rows, too, are worth another try when the Java layer is heard of again. */
export function noteMissingRows(collection: string): void {
  incomplete.add(collection)
}

/** How often something has changed. */
let changes = 0

/** Something has changed. Tells which terms are worth another try. */
export function forgetAnswers(): string[] {
  const unread = takeUnread()
  answers.clear()
  changes++
  return unread
}

/** Begins to ask for terms. Tells of each whether its answer is outdated: no change says what a method answers then. */
export function watchChanges(): (term: string) => boolean {
  const before = changes
  return term => changes !== before && isCall(term)
}

/** The Java layer answers: these terms are worth another try. */
export function takeUnread(): string[] {
  const unread = [...answers].filter(([, { isUnread }]) => isUnread).map(([term]) => term)
  for (const term of unread) answers.delete(term)
  unread.push(...incomplete)
  incomplete.clear()
  return unread
}

/** What has to be asked for so that the expression has a value. */
function termsOf(expression: string): string[] {
  const terms = parse(expression).dependencies()
  // An element is not cached without the list or record that holds it.
  const holders = terms
    .flatMap(term => /^([^[(]+)\[/.exec(term)?.[1] ?? [])
    .filter(path => !isKnownInPart(path))
  // Methods are called in the Java layer alone, and so is all that is made of their results.
  const whole = terms.some(isCall) ? [wholeOf(expression)] : []
  return [...terms, ...holders, ...whole]
}

function isKnownInPart(path: string): boolean {
  try {
    return isFragment(new ValueReference(context, path, false).resolve())
  } catch {
    return false
  }
}

/** The text of the expression as the Java layer reads it, without "#{" and "}". */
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
