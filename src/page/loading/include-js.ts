import { Deferred, type Promised } from '#base'
import { level } from '#el'
import { log } from '../platform/debug-log.ts'
import { logMessage } from '../platform/log-message.ts'
import { readAs } from './package-files.ts'

const scripts = new Map<string, Promised<[], []>>()

/**
 * Loads and runs a script of the package, once; everybody who asks for it again gets the first answer. It has run, or
 * failed, when the call returns. What it declares stays its own, so it publishes by assigning to global namespaces.
 */
export function includeJs(path: string): Promised<[], []> {
  const known = scripts.get(path)
  if (known) return known
  const included = new Deferred<[], []>()
  scripts.set(path, included)
  runScript(path, { wait: true })
    .done(() => {
      log.debug(`Successfully loaded JavaScript ${path}`)
      included.resolve()
    })
    .fail(() => {
      logMessage(level.SEVERE, 'zov.includeJs', 'MSG_FAILED_TO_LOAD', path)
      included.reject()
    })
  return included
}

/** Reads and runs a script, changed by a filter if one is given. */
export function runScript(
  path: string,
  options?: { wait: boolean },
  filter: (text: string) => string = text => text,
): Promised {
  const run = (text: string) => {
    try {
      // The marker has debuggers list the script under its path, which must not go on as a line of the script.
      const marker = `//# sourceURL=${path.replace(/\s/g, '')}`
      // A function made by its constructor would begin two lines before the script, and errors name wrong ones.
      // biome-ignore lint/security/noGlobalEval: it runs scripts of the package, as a script element would
      const script = globalThis.eval(`(function () {${filter(text)}\n})\n${marker}`)
      script.call(globalThis)
    } catch (error) {
      console.error(path, error)
      throw error
    }
  }
  return readAs(path, run, options)
}
