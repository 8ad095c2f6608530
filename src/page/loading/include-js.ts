import { Deferred, type Promised } from '#base'
import { level } from '#el'
import { log } from '../platform/debug-log.ts'
import { logMessage } from '../platform/log-message.ts'
import { readText } from './package-files.ts'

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
  readText(path, { wait: true })
    .done(text => {
      if (run(path, text)) included.resolve()
    })
    .always(() => {
      if (included.state() === 'resolved') return log.debug(`Successfully loaded JavaScript ${path}`)
      logMessage(level.SEVERE, 'zov.includeJs', 'MSG_FAILED_TO_LOAD', path)
      included.reject()
    })
  return included
}

function run(path: string, text: string): boolean {
  try {
    // The marker has debuggers list the script under its path.
    new Function(`${text}\n//# sourceURL=${path}`).call(globalThis)
    return true
  } catch (error) {
    console.error(path, error)
    return false
  }
}
