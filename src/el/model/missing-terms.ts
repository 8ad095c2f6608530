import { level } from '../core/logging.ts'
import { evaluate, parse } from '../expression/parser.ts'
import { context } from './context.ts'
import { notifyErrorHandlers } from './error-handlers.ts'
import { log } from './log.ts'

/** The terms that local reads found missing since the get-value batch was opened. */
let batch: Set<string> | undefined

/** What the Java layer could not answer. It is not asked for again by the update that the answer causes. */
const failed = new Set<string>()

export function openBatch(): boolean {
  if (batch) return false
  batch = new Set()
  return true
}

/** Closes the batch and hands out what it holds. */
export function takeBatch(): string[] | undefined {
  const terms = batch && [...batch].sort()
  batch = undefined
  return terms
}

/**
 * Puts the terms that an expression lacks into the open batch. Answers what stands for the value until then: nothing
 * while it is awaited, null when it could not be had, the exception when the text cannot be parsed.
 */
export function collectMissingTerms(expression: string): unknown {
  if (!batch) return undefined
  try {
    const terms = parse(expression).dependencies()
    const missing = [...terms, ...holdersOf(terms)].filter(isMissing)
    const awaited = missing.filter(term => !failed.has(term))
    for (const term of awaited) {
      const message = `we currently do not have term: #{${term}} cached, adding to the batch.`
      log(level.FINER, 'getLocalValue', message)
      batch.add(term)
    }
    return missing.length > 0 && awaited.length === 0 ? null : undefined
  } catch (exception) {
    notifyErrorHandlers(expression, exception)
    return exception
  }
}

export function noteFailedTerm(term: string): void {
  failed.add(term)
}

export function forgetFailedTerms(): void {
  failed.clear()
}

/** The lists and records of indexed terms: an element is not cached without what holds it. */
function holdersOf(terms: readonly string[]): string[] {
  return terms.flatMap(term => /^([^[(]+)\[/.exec(term)?.[1] ?? [])
}

function isMissing(term: string): boolean {
  try {
    evaluate(context, `#{${term}}`)
    return false
  } catch {
    return true
  }
}
