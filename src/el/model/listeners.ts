import { debugText } from '../core/debug-text.ts'
import { Framework, level, Performance } from '../core/logging.ts'
import { parse } from '../expression/parser.ts'
import { getCurrentBindingInstance, type ListenerTable } from './binding-instances.ts'
import { asList } from './callbacks.ts'
import { logMessage } from './log.ts'
import { timed } from './timed.ts'

/** Called when a value that an expression depends on has changed. */
export type DataChangeListener = (expression: string) => void

/**
 * Called with the names of all values that changed together, as paths without "#{" and "}". If `areAnswers` is true,
 * the values have only been read, and the model has not changed.
 */
export type BatchDataChangeListener = (names: string[], areAnswers: boolean) => void

const globalListeners: ListenerTable = new Map()

/** A set, so that no listener is skipped when one removes itself while it is called. */
const batchListeners = new Set<BatchDataChangeListener>()

export function addBatchDataChangeListener(listener: BatchDataChangeListener): void {
  batchListeners.add(listener)
}

/** Returns the batch listeners in the order in which they are called. */
export function batchDataChangeListeners(): BatchDataChangeListener[] {
  return [...batchListeners]
}

export function removeBatchDataChangeListener(listener: BatchDataChangeListener): void {
  batchListeners.delete(listener)
}

/**
 * Registers a callback for every name that the expression depends on. All callbacks of a name are called with all
 * expressions that are registered for that name.
 */
export function addDataChangeListeners(expression: string, listener: DataChangeListener): void {
  const names = parse(expression).dependencies()
  timed('tavo.qv.api.addDataChangeListeners', names.length, () => {
    for (const name of names) {
      const table = tableOf(name)
      const entry = table.get(name) ?? { expressions: new Set(), callbacks: new Map() }
      table.set(name, entry)
      entry.expressions.add(expression)
      const code = codeOf(listener)
      if (!entry.callbacks.has(code)) entry.callbacks.set(code, listener)
    }
  })
}

/** Removes an expression. The callbacks of a name are removed with its last expression. */
export function removeDataChangeListeners(expression: string): void {
  for (const name of parse(expression).dependencies()) {
    const table = tableOf(name)
    const entry = table.get(name)
    if (!entry) {
      const problem = `no listener set is defined for ${name}`
      logMessage(level.WARNING, 'tavo.removeDataChangeListeners', 'MSG_EXCEPTION', problem)
      continue
    }
    entry.expressions.delete(expression)
    if (entry.expressions.size === 0) table.delete(name)
  }
}

/** Notifies the listeners of single expressions, then the batch listeners. */
export function notifyDataChangeListeners(names: string | string[]): void {
  const changed = asList(names)
  notifyIndividualDataChangeListeners(changed)
  notifyBatchDataChangeListeners(changed)
}

/** Notifies the listeners of values that were read and may differ from those on screen. The model has not changed. */
export function notifyOfAnswers(names: string[]): void {
  notifyIndividualDataChangeListeners(names)
  notifyBatchDataChangeListeners(names, true)
}

export function notifyIndividualDataChangeListeners(names: string | string[]): void {
  const operation = 'tavo.qv.internal.api.notifyIndividualDataChangeListeners'
  const changed = asList(names)
  const detail = Performance.isLoggable(level.FINE) ? debugText(changed) : undefined
  timed(operation, detail, () => {
    for (const name of changed) {
      const entry = tableOf(name).get(name)
      if (!entry) {
        const message = `no listener set is defined for ${name}`
        Framework.logp(level.FINER, 'tavo.qv.internal.api', 'notifyIndividualDataChangeListeners', message)
        continue
      }
      for (const listener of entry.callbacks.values()) {
        let told = ''
        try {
          for (const expression of entry.expressions) {
            told = expression
            timed(`${operation}.callback`, undefined, () => listener(expression))
          }
        } catch (error) {
          logMessage(level.SEVERE, operation, 'MSG_ERROR_IN_INDIVIDUAL_NOTIFICATION_CALLBACK', told, error)
        }
      }
    }
  })
}

export function notifyBatchDataChangeListeners(names: string[], areAnswers = false): void {
  const operation = 'tavo.qv.internal.api.notifyBatchDataChangeListeners'
  for (const listener of batchListeners) {
    try {
      timed(`${operation}.callback`, undefined, () => listener(names, areAnswers))
    } catch (error) {
      logMessage(level.SEVERE, operation, 'MSG_ERROR_IN_BULK_NOTIFICATION_CALLBACK', error)
    }
  }
}

/** Returns the table for a name. The names of bindings belong to the current binding instance. */
function tableOf(name: string): ListenerTable {
  return name.startsWith('bindings') ? getCurrentBindingInstance().dataChangeListeners : globalListeners
}

/**
 * Returns the key of a callback. Callbacks with the same source code count as one, except for bound functions, which do
 * not reveal their source code.
 */
function codeOf(listener: DataChangeListener): unknown {
  const code = String(listener)
  return code.includes('[native code]') ? listener : code
}
