/** Opens the batch in which {@link getLocalValue} collects the terms that the cache lacks. */
export function startGetValueBatchRequest(): void {
  throw new Error('not built yet')
}

/** Closes the batch and fetches its terms in one request; the data-change listeners hear of them afterwards. */
export function flushGetValueBatchRequest(): void {
  throw new Error('not built yet')
}
