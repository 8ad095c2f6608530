import { ELException, IllegalStateException } from '../core/exceptions.ts'
import { perf } from '../core/perf.ts'
import { getValue } from './get-value.ts'
import { notifyDataChangeListeners } from './listeners.ts'
import { noteAnswer, openBatch, takeBatch } from './missing-terms.ts'

const FLUSH = 'tavo.qv.el.flushGetValueBatchRequest'

/** Opens the batch in which `getLocalValue` collects the terms that the cache lacks. */
export function startGetValueBatchRequest(): void {
  if (!openBatch()) throw new ELException('GetValueBatchRequest already started')
}

/** Closes the batch and fetches its terms in one request; the data-change listeners hear of them afterwards. */
export function flushGetValueBatchRequest(): void {
  const terms = takeBatch()
  if (!terms) throw new IllegalStateException('No get value batch started.')
  if (terms.length === 0) return
  perf.start(FLUSH, `${terms.length} entries`)
  const stop = () => perf.stop(FLUSH)
  getValue(
    terms.map(term => `#{${term}}`),
    (_request, answer) => {
      stop()
      // A request that waits in the open channel batch has no answer yet.
      if (!Array.isArray(answer)) return
      for (const { name, value, '.exception': failed } of answer) {
        noteAnswer(name.slice(2, -1), failed ? null : value)
      }
      notifyDataChangeListeners(terms)
    },
    stop,
  )
}
