import { Framework, level } from '../core/logging.ts'
import { addVariable, removeVariable } from './cache.ts'
import { context } from './context.ts'
import { forgetAnswers } from './missing-terms.ts'
import { replaceRoot } from './newest.ts'
import { timed } from './timed.ts'

/** The cached bindings and the listeners of one instance of a page definition. */
interface BindingInstance {
  /** The value of the root variable "bindings" while the instance is current. */
  bindings: Record<string, unknown>
  dataChangeListeners: ListenerTable
}

/** The listeners by the name of the value that they watch. */
export type ListenerTable = Map<string, DataChangeListenerEntry>

interface DataChangeListenerEntry {
  expressions: Set<string>
  /** By the source code of the callback, because a page that is shown again registers its callbacks again. */
  callbacks: Map<unknown, (expression: string) => void>
}

const instances = new Map<string, BindingInstance>()
let current = getBindingInstance('default')
let pages = 0

export function getBindingInstance(id: string): BindingInstance {
  let instance = instances.get(id)
  if (!instance) {
    instance = { bindings: {}, dataChangeListeners: new Map() }
    instances.set(id, instance)
  }
  return instance
}

export function getCurrentBindingInstance(): BindingInstance {
  return current
}

export function switchBindingInstance(id: string): void {
  const message = `switchBindingInstance to '${id}'`
  Framework.logp(level.FINER, 'tavo.qv.internal.el', 'switchBindingInstance', message)
  current = getBindingInstance(id)
  replaceBindings(current.bindings)
}

export function removeBindingInstance(id: string): void {
  instances.delete(id)
}

/** Clears the cached bindings, the aliases of rows, and the listeners of the current instance. */
export function resetBindingContext(): void {
  const name = 'tavo.qv.internal.el.resetBindingContext'
  timed(name, undefined, () => {
    replaceBindings({})
    context.clearWeakReferences()
    current.dataChangeListeners = new Map()
  })
}

/** Returns how often the root variable "bindings" has been replaced. The number changes with every page. */
export function countPages(): number {
  return pages
}

function replaceBindings(bindings: Record<string, unknown>): void {
  pages++
  replaceRoot('bindings', () => {
    removeVariable('bindings')
    addVariable('bindings', bindings)
  })
  forgetAnswers()
}
