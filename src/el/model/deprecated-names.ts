import { namespace } from '#base'

/** Deprecated public names by namespace. Each calls the current function of the same name. */
export const deprecatedNames = {
  tavo: forwardTo('tavo.qv.api', [
    'addDataChangeListeners',
    'removeDataChangeListeners',
    'processDataChangeEvent',
    'getContextId',
    'getContextPageDef',
    'getContextInstanceId',
    'setContextInstance',
    'removeContextInstance',
    'resetContext',
    'setContext',
    'invokeMethod',
    'invokeSecurityMethod',
  ]),
  'tavo.el': forwardTo('tavo.qv.el', [
    'addVariable',
    'removeVariable',
    'setVariable',
    'setValue',
    'getLocalValue',
    'getValue',
    'setLocalValue',
    'invoke',
  ]),
  'tavo.log': {},
  'tavo.qv.api.tavo': {
    ...forwardTo('tavo.qv.resource', [
      'loadTAVOMessageBundles',
      'getInfoString',
      'getErrorId',
      'getErrorCause',
      'getErrorAction',
    ]),
    ...forwardTo('tavo.qv.log', ['logAndThrowErrorResource', 'logInfoResource']),
  },
}

type Operation = (...args: unknown[]) => unknown

/**
 * Creates functions that call those of the same name in another namespace. The target is looked up at each call,
 * because a script may have replaced it.
 */
function forwardTo(path: string, names: string[]): Record<string, Operation> {
  const forward =
    (name: string): Operation =>
    (...args) =>
      (namespace(path)[name] as Operation)(...args)
  return Object.fromEntries(names.map(name => [name, forward(name)]))
}
