import { debugText } from '../core/debug-text.ts'
import { Framework, level, Performance } from '../core/logging.ts'
import { parse } from '../expression/parser.ts'
import { getCurrentBindingInstance, type ListenerTable } from './binding-instances.ts'
import { asList } from './callbacks.ts'
import { logMessage } from './log.ts'
import { timed } from './timed.ts'

/** Hears of a change of any value that an expression depends on. */
export type DataChangeListener = (expression: string) => void

/**
 * Hears of all the names that changed together: paths without "#{" and "}". Answers are values that have only been read:
 * the model is as it was.
 */
export type BatchDataChangeListener = (names: string[], areAnswers: boolean) => void

const globalListeners: ListenerTable = new Map()

/** A set, as one that removes itself while all are told must not make the next one miss the notice. */
const batchListeners = new Set<BatchDataChangeListener>()

export function addBatchDataChangeListener(listener: BatchDataChangeListener): void {
  batchListeners.add(listener)
}

/** The batch listeners in the order in which they are told. */
export function batchDataChangeListeners(): BatchDataChangeListener[] {
  return [...batchListeners]
}

export function removeBatchDataChangeListener(listener: BatchDataChangeListener): void {
  batchListeners.delete(listener)
}

/**
 * Registers a callback on every name that the expression depends on. All callbacks of a name hear of all
 * expressions that were registered on it.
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

/** Takes an expression out. The callbacks of a name go with its last expression. */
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

/** Tells the listeners of single expressions, then the batch listeners. */
export function notifyDataChangeListeners(names: string | string[]): void {
  const changed = asList(names)
  notifyIndividualDataChangeListeners(changed)
  notifyBatchDataChangeListeners(changed)
}

/** Tells that values have been read which may not be those on screen. The model is as it was. */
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

/** Names of bindings are registered with the binding instance that is current. */
function tableOf(name: string): ListenerTable {
  return name.startsWith('bindings') ? getCurrentBindingInstance().dataChangeListeners : globalListeners
}

/** Callbacks made from one piece of code count as one. Of bound functions the code cannot be seen. */
function codeOf(listener: DataChangeListener): unknown {
  const code = String(listener)
  return code.includes('[native code]') ? listener : code
}
