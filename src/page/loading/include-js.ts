import { Deferred, join, type Promised, readAs } from '#base'
import { level, loadJavaScript } from '#el'
import { log } from '../platform/debug-log.ts'
import { logMessage } from '../platform/log-message.ts'

/** A script that has been requested. */
interface Inclusion {
  readonly path: string
  readonly included: Deferred<[], []>
  /** The element that is loading the script; absent once it has run. */
  element?: HTMLScriptElement
}

const inclusions = new Map<string, Inclusion>()

/**
 * Loads and runs a script of the package, once. Later calls for the same path get the first result. The script has run,
 * or failed, when the call returns. Its declarations are local: it publishes names by assigning to global objects.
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

/** Whether the content security policy allows `includeJs` to run scripts that it has read as text. */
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
 * Loads scripts through script elements: in parallel, and without blocking the page. They run in order and in the
 * global scope, where the runtime's own scripts declare nothing. Resolves when each has run or failed.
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

/** Prevents a script that is still loading from running: browsers run no script that has moved to another document. */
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

/** Reads and runs a script. A filter may change its text first. */
export function runScript(
  path: string,
  options?: { wait: boolean },
  filter: (text: string) => string = text => text,
): Promised {
  const run = (text: string) => {
    try {
      // Debuggers list the script under the path in this marker. A line break in it would add a line to the script.
      const marker = `//# sourceURL=${path.replace(/\s/g, '')}`
      // A function made by the `Function` constructor starts two lines earlier, so errors would name the wrong lines.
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
