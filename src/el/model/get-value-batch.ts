import { ELException, IllegalStateException } from '../core/exceptions.ts'
import { perf } from '../core/perf.ts'
import { countPages } from './binding-instances.ts'
import { getValue } from './get-value.ts'
import { notifyOfAnswers } from './listeners.ts'
import { noteAnswer, openBatch, takeBatch, watchChanges } from './missing-terms.ts'

const FLUSH = 'tavo.qv.el.flushGetValueBatchRequest'

/** Opens the batch in which `getLocalValue` collects the terms that the cache lacks. */
export function startGetValueBatchRequest(): void {
  if (!openBatch()) throw new ELException('GetValueBatchRequest already started')
}

/**
 * Closes the batch and fetches its terms in one request. Then notifies the data-change listeners of the terms, even if
 * they could not be read, and calls `settled`. If nothing is missing, `settled` is called immediately.
 */
export function flushGetValueBatchRequest(settled: () => void = () => {}): void {
  const batch = takeBatch()
  if (!batch) throw new IllegalStateException('No get value batch started.')
  const { terms, names } = batch
  if (terms.length === 0) {
    settled()
    return
  }
  perf.start(FLUSH, `${terms.length} entries`)
  const page = countPages()
  const isOutdated = watchChanges()
  const settle = (values?: Map<string, unknown>) => {
    // The same names may mean something else on the next page.
    if (page === countPages()) {
      for (const term of terms) {
        if (isOutdated(term)) continue
        // Terms that are missing from the response are null. Otherwise they would be requested again and again.
        const value = values?.has(`#{${term}}`) ? values.get(`#{${term}}`) : null
        if (value !== undefined) noteAnswer(term, value, !values)
      }
    }
    notifyOfAnswers(names)
  }
  const answered = (_request: unknown, answer: unknown) => {
    perf.stop(FLUSH)
    // A request that waits in the open channel batch has no response yet.
    if (Array.isArray(answer))
      settle(new Map(answer.map(pair => [pair.name, pair['.exception'] ? null : pair.value])))
  }
  const failed = () => {
    perf.stop(FLUSH)
    settle()
  }
  getValue(
    terms.map(term => `#{${term}}`),
    [answered, settled],
    [failed, settled],
  )
}
