import { Framework, level } from '../core/logging.ts'
import { perf } from '../core/perf.ts'
import { stringify } from '../core/values.ts'
import { removeBindingInstance, resetBindingContext, switchBindingInstance } from './binding-instances.ts'
import { type Callbacks, callbackList } from './callbacks.ts'
import { context } from './context.ts'
import { askModel, invokeMethod } from './java-layer.ts'
import { endRequest, forgetTold, startRequest } from './newest.ts'
import { type ChannelRequest, MODEL } from './protocol.ts'

type Answered = Callbacks<ChannelRequest>
type Name = string | null | undefined

/** Makes a page's binding context current in the Java layer. An empty name clears the cached bindings first. */
export function setContext(name: Name, success: Answered, failed: Answered): void {
  const operation = 'tavo.qv.api.setContext'
  const stop = () => perf.stop(operation, name ?? undefined)
  if (!name) {
    traceBindings('setContext')
    resetBindingContext()
  }
  perf.start(operation, name ?? undefined)
  const hear = name ? () => {} : leavePage()
  askModel('setContext', [name], hear, [stop, ...callbackList(success)], [stop, ...callbackList(failed)])
}

/**
 * Registers a request that replaces the page's bindings, and returns the handler for its response. Changes reported in
 * the meantime may belong to the previous page, so the handler discards them.
 */
function leavePage(): () => void {
  const since = startRequest()
  return () => {
    forgetTold('bindings', since)
    endRequest(since)
  }
}

export function resetContext(success: Answered, failed: Answered): void {
  setContext('', success, failed)
}

/**
 * Makes an instance of a page definition current, and restores the bindings that were cached for it. Without a page
 * definition, the current instance is removed.
 */
export function setContextInstance(
  pageDef: Name,
  instanceId: string | number,
  resetState: boolean,
  reSync: boolean,
  success: Answered,
  failed: Answered,
): void {
  if (!pageDef) {
    traceBindings('setContextInstance')
    removeContextInstance(pageDef, instanceId, success, failed)
    return
  }
  switchBindingInstance(`${pageDef}:${instanceId}`)
  askModel('setContextInstance', [pageDef, instanceId, resetState, reSync], leavePage(), success, failed)
}

export function removeContextInstance(
  pageDef: Name,
  instanceId: string | number,
  success: Answered,
  failed: Answered,
): void {
  resetBindingContext()
  removeBindingInstance(`${pageDef}:${instanceId}`)
  invokeMethod(MODEL, 'removeContextInstance', pageDef, instanceId, success, failed)
}

export function getContextId(success: Answered, failed: Answered): void {
  invokeMethod(MODEL, 'getContextId', success, failed)
}

export function getContextPageDef(success: Answered, failed: Answered): void {
  invokeMethod(MODEL, 'getContextPageDef', success, failed)
}

export function getContextInstanceId(success: Answered, failed: Answered): void {
  invokeMethod(MODEL, 'getContextInstanceId', success, failed)
}

/** Begins a page-flow scope. */
export function pushPageFlowScope(success: Answered, failed: Answered): void {
  invokeMethod(MODEL, 'pushPageFlowScope', success, failed)
}

/** Ends the page-flow scope and returns to the previous one. */
export function popPageFlowScope(success: Answered, failed: Answered): void {
  invokeMethod(MODEL, 'popPageFlowScope', success, failed)
}

function traceBindings(method: string): void {
  if (!Framework.isLoggable(level.FINER)) return
  const line = '*'.repeat(60)
  const bindings = stringify(context.getVariableMapper().resolveVariable('bindings'))
  Framework.logp(level.FINER, 'tavo.qv.api', method, `${line}\n${bindings}\n${line}`)
}
