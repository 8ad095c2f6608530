import { ELException, IllegalStateException } from '../core/exceptions.ts'
import { perf } from '../core/perf.ts'
import { isCall } from '../expression/expression.ts'
import { countPages } from './binding-instances.ts'
import { TIMEOUT } from './channel.ts'
import { nvpSimulatedErrors } from './error-handlers.ts'
import { getListOfTerms, getValue } from './get-value.ts'
import { readKeptCollections } from './kept-collections.ts'
import { notifyOfAnswers } from './listeners.ts'
import { hasGone, noteAnswer, openBatch, readInputs, takeBatch, watchChanges } from './missing-terms.ts'
import type { NameValuePair } from './protocol.ts'
import { isRemovedRow } from './row-changes.ts'

const FLUSH = 'tavo.qv.el.flushGetValueBatchRequest'

/** A request for the terms of a batch. */
interface Reading {
  page: number
  /** When it was sent. */
  time: number
  /** The names to notify the listeners of when the response has arrived. */
  names: Set<string>
  /** The arguments of the methods that it calls, by call. */
  inputs: Map<string, string>
  hasChanged: () => boolean
}

/**
 * The requests for the result of each method call that are on their way. Changes lead to two at most, the second in case
 * the container loses the first: one more for each change would keep a slow Java layer busy for ever longer.
 */
const awaited = new Map<string, Reading[]>()

/** Opens the batch in which `getLocalValue` collects the terms that the cache lacks. */
export function startGetValueBatchRequest(): void {
  if (!openBatch()) throw new ELException('GetValueBatchRequest already started')
}

/** Closes the batch without a request. Returns the names by which listeners know its terms. */
export function cancelGetValueBatchRequest(): string[] {
  return (takeBatch() ?? []).flatMap(([, names]) => names)
}

/**
 * Closes the batch and fetches its terms in one request. Then notifies the data-change listeners of the terms, even if
 * they could not be read, and calls `settled`. If nothing is missing, `settled` is called immediately.
 */
export function flushGetValueBatchRequest(settled?: () => void): void {
  const batch = takeBatch()
  if (!batch) throw new IllegalStateException('No get value batch started.')
  const reading: Reading = {
    page: countPages(),
    time: performance.now(),
    names: new Set(),
    inputs: new Map(),
    hasChanged: watchChanges(),
  }
  // Whoever waits for the values needs a request of their own.
  const terms = batch.flatMap(([term, names]) => {
    const earlier = settled ? undefined : findEarlier(term, reading)
    for (const name of names) (earlier ?? reading).names.add(name)
    return earlier ? [] : term
  })
  if (terms.length === 0) {
    settled?.()
    return
  }
  perf.start(FLUSH, `${terms.length} entries`)
  for (const call of terms.filter(isCall)) {
    awaited.set(call, [...(awaited.get(call) ?? []), reading])
    reading.inputs.set(call, readInputs(`#{${call}}`))
  }
  const settle = (pairs?: Map<string, NameValuePair>) => {
    // The same names may mean something else on the next page.
    if (reading.page === countPages()) for (const term of terms) keepAnswer(term, reading, pairs)
    notifyOfAnswers([...reading.names])
  }
  const answered = (request: unknown, answer: unknown) => {
    perf.stop(FLUSH)
    stopWaiting(reading)
    // A request that waits in the open channel batch has no response yet.
    if (!Array.isArray(answer)) return
    nvpSimulatedErrors(request, answer.filter(isToReport))
    settle(new Map(answer.map(pair => [pair.name, pair])))
    readKeptCollections()
  }
  const failed = () => {
    perf.stop(FLUSH)
    stopWaiting(reading)
    settle()
  }
  getValue(
    terms.map(term => `#{${term}}`),
    [answered, settled],
    [failed, settled],
    true,
  )
}

/** Returns the request whose result a method call can wait for, if any. Old requests may be lost. */
function findEarlier(call: string, { page, time }: Reading): Reading | undefined {
  const pending = awaited.get(call)?.filter(other => other.page === page && time - other.time < TIMEOUT) ?? []
  const last = pending.at(-1)
  return pending.length > 1 || !last?.hasChanged() ? last : undefined
}

/** Called when a request has ended. The earlier ones for the same calls have older results, which may still arrive. */
function stopWaiting(reading: Reading): void {
  for (const call of reading.inputs.keys()) {
    const pending = awaited.get(call) ?? []
    const ended = pending.splice(0, pending.indexOf(reading) + 1)
    for (const former of ended.slice(0, -1)) former.inputs.delete(call)
    if (pending.length === 0) awaited.delete(call)
  }
}

/** Keeps the response for a term. Without `pairs` the request has failed. */
function keepAnswer(term: string, reading: Reading, pairs?: Map<string, NameValuePair>): void {
  const pair = pairs?.get(`#{${term}}`)
  const hasFailed = !pairs || pair?.['.exception'] === true
  // Terms that are missing from the response are null. Otherwise they would be requested again and again.
  const value = pair && !hasFailed ? pair.value : null
  const hasChanged = reading.hasChanged()
  // The last result of a method for the same arguments is better than none. An element may have gone with its list.
  const isUsable = () =>
    isCall(term)
      ? !hasFailed && reading.inputs.get(term) === readInputs(`#{${term}}`)
      : value === null || !hasGone(term)
  if (value === undefined || (hasChanged && !isUsable())) return
  // No event reports new results of methods, so those that read an outdated one request it again.
  noteAnswer(term, { value, isUnread: !pairs, isOutdated: hasChanged && isCall(term) })
}

/** Methods cannot read a row that has been removed in the meantime. That is no error. */
function isToReport(pair: NameValuePair): boolean {
  return pair['.exception'] === true && !getListOfTerms(pair.name).some(isRemovedRow)
}
