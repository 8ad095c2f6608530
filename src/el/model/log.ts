import { Framework, type Level } from '../core/logging.ts'
import { logInfoResource, TAVOInfoBundleName } from '../core/message-bundles.ts'

/** Logs a message of a function in the expression namespace. */
export function log(wanted: Level, method: string, message: string): void {
  Framework.logp(wanted, 'tavo.qv.el', method, message)
}

/** Logs a text of the info catalog. `operation` is the full name of the function. */
export function logMessage(wanted: Level, operation: string, key: string, ...args: unknown[]): void {
  logInfoResource(TAVOInfoBundleName, wanted, operation, key, ...args)
}
