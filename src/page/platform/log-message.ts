import { type Level, level, logInfoResource, Performance, perf, requestText, stringify } from '#el'

/** Logs a text from the page runtime's catalog. */
export function logMessage(wanted: Level, method: string, key: string, ...args: unknown[]): void {
  logInfoResource('ZOVInfoBundle', wanted, method, key, ...args)
}

/** Logs why rows could not be loaded: the Java layer's response, or an error in the web view. */
export function logMissingRows(operation: string, request: unknown, response: unknown): void {
  const reason = request instanceof Error ? [request, ''] : [requestText(request), stringify(response)]
  logMessage(level.SEVERE, operation, 'MSG_ITERATOR_FIRST_NEXT_ERROR', ...reason)
}

/** Adds a step to the performance log, if that logs at its finest level. */
export function trace(operation: string, ...text: unknown[]): void {
  if (Performance.isLoggable(level.FINEST)) perf.trace(operation, text.join(''))
}
