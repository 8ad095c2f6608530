import { type Level, level, logInfoResource, Performance, perf, requestText, stringify } from '#el'

/** Logs a text of the page runtime's catalog. */
export function logMessage(wanted: Level, method: string, key: string, ...args: unknown[]): void {
  logInfoResource('ZOVInfoBundle', wanted, method, key, ...args)
}

/** Says why rows have not come: what the Java layer has answered, or what went wrong here. */
export function logMissingRows(operation: string, request: unknown, response: unknown): void {
  const reason = request instanceof Error ? [request, ''] : [requestText(request), stringify(response)]
  logMessage(level.SEVERE, operation, 'MSG_ITERATOR_FIRST_NEXT_ERROR', ...reason)
}

/** Notes a step in the performance log, when that is at its finest. */
export function trace(operation: string, ...text: unknown[]): void {
  if (Performance.isLoggable(level.FINEST)) perf.trace(operation, text.join(''))
}
