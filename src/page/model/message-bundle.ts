import { Deferred, type Promised } from '#base'
import { addVariable, invokeMethod, level, MODEL, stringify } from '#el'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'

/** Has the Java layer load a bundle of texts into a variable. A page is shown without those that fail. */
export function loadBundle(basename: string, variable: string): Promised<[], []> | undefined {
  if (modes.forceMockData) {
    logMessage(level.WARNING, 'loadBundle', 'MSG_LOADBUNDLE_SKIPPED', basename, variable)
    return undefined
  }
  const loaded = new Deferred<[], []>()
  addVariable(variable, {})
  invokeMethod(
    MODEL,
    'loadBundle',
    basename,
    variable,
    () => loaded.resolve(),
    (_request, exception) => {
      logMessage(
        level.SEVERE,
        'loadBundle',
        'MSG_LOADBUNDLE_FAILED',
        basename,
        variable,
        stringify(exception),
      )
      loaded.resolve()
    },
  )
  return loaded
}
