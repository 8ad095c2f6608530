import { Deferred, join, type Promised, readAs } from '#base'
import { level, loadJavaScript } from '#el'
import { log } from '../platform/debug-log.ts'
import { logMessage } from '../platform/log-message.ts'

/** A script that somebody has asked for. */
interface Inclusion {
  readonly path: string
  readonly included: Deferred<[], []>
  /** What loads it, until it has run. */
  element?: HTMLScriptElement
}

const inclusions = new Map<string, Inclusion>()

/**
 * Loads and runs a script of the package, once; everybody who asks for it again gets the first answer. It has run, or
 * failed, when the call returns. What it declares stays its own, so it publishes by assigning to global namespaces.
 */
export function includeJs(path: string): Promised<[], []> {
  const known = inclusions.get(path)
  if (known && !known.element) return known.included
  const inclusion = known ?? begin(path)
  if (inclusion.element) disarm(inclusion.element)
  delete inclusion.element
  runScript(path, { wait: true })
    .done(() => end(inclusion, true))
    .fail(() => end(inclusion, false))
  return inclusion.included
}

/** Whether a content security policy lets `includeJs` run what it has read. */
export function mayRunTexts(): boolean {
  try {
    // biome-ignore lint/security/noGlobalEval: an empty text does nothing
    globalThis.eval('')
    return true
  } catch {
    return false
  }
}

/**
 * Loads scripts of this system's own, which keep their names to themselves. They come together, while the page does
 * something else, and run in their order. Resolves when each has run or failed.
 */
export function includeTogether(paths: readonly string[]): Promised {
  return join(
    paths.map(path => {
      const { included } = inclusions.get(path) ?? includeByElement(path)
      const ended = new Deferred()
      included.always(() => ended.resolve())
      return ended
    }),
  )
}

function includeByElement(path: string): Inclusion {
  const inclusion = begin(path)
  inclusion.element = loadJavaScript(
    path,
    () => end(inclusion, true),
    () => end(inclusion, false),
  )
  return inclusion
}

function begin(path: string): Inclusion {
  const inclusion = { path, included: new Deferred<[], []>() }
  inclusions.set(path, inclusion)
  return inclusion
}

/** Keeps a script that is on its way from running: no browser runs one that has gone to another document. */
function disarm(element: HTMLScriptElement): void {
  element.onload = null
  element.onerror = null
  document.implementation.createHTMLDocument().adoptNode(element)
}

function end(inclusion: Inclusion, hasRun: boolean): void {
  const { path, included } = inclusion
  delete inclusion.element
  if (hasRun) {
    log.debug(`Successfully loaded JavaScript ${path}`)
    included.resolve()
  } else {
    logMessage(level.SEVERE, 'zov.includeJs', 'MSG_FAILED_TO_LOAD', path)
    included.reject()
  }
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
