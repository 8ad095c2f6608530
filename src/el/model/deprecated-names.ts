import { namespace } from '#base'

/** Older public names by the namespace that holds them. They do what the current operation of that name does. */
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

/** The target is looked up at each call, as a script may have put its own in place. */
function forwardTo(path: string, names: string[]): Record<string, Operation> {
  const forward =
    (name: string): Operation =>
    (...args) =>
      (namespace(path)[name] as Operation)(...args)
  return Object.fromEntries(names.map(name => [name, forward(name)]))
}
