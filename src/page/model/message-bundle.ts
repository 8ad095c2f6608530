import { Deferred, type Promised } from '#base'
import { addVariable, type Callbacks, invokeMethod, level, MODEL, stringify } from '#el'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'

/** Asks the Java layer to load a message bundle into a variable. If that fails, the page is shown without its texts. */
export function loadBundle(basename: string, variable: string): Promised<[], []> | undefined {
  if (modes.forceMockData) {
    logMessage(level.WARNING, 'loadBundle', 'MSG_LOADBUNDLE_SKIPPED', basename, variable)
    return undefined
  }
  const loaded = new Deferred<[], []>()
  askForBundle(
    basename,
    variable,
    () => loaded.resolve(),
    (_request, exception) => {
      logMissingBundle(basename, variable, exception)
      loaded.resolve()
    },
  )
  return loaded
}

export function askForBundle(
  basename: string,
  variable: string,
  success: Callbacks,
  failed: Callbacks,
): void {
  addVariable(variable, {})
  invokeMethod(MODEL, 'loadBundle', basename, variable, success, failed)
}

export function logMissingBundle(basename: string, variable: string, exception: unknown): void {
  const texts = [basename, variable, stringify(exception)]
  logMessage(level.SEVERE, 'loadBundle', 'MSG_LOADBUNDLE_FAILED', ...texts)
}
