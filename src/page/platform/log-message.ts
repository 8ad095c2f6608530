import { type Level, level, logInfoResource, Performance, perf } from '#el'

/** Logs a text of the page runtime's catalog. */
export function logMessage(wanted: Level, method: string, key: string, ...args: unknown[]): void {
  logInfoResource('ZOVInfoBundle', wanted, method, key, ...args)
}

/** Notes a step in the performance log, when that is at its finest. */
export function trace(operation: string, ...text: unknown[]): void {
  if (Performance.isLoggable(level.FINEST)) perf.trace(operation, text.join(''))
}
