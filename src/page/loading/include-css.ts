import { Deferred, type Promised } from '#base'
import { level } from '#el'
import { log } from '../platform/debug-log.ts'
import { logMessage } from '../platform/log-message.ts'

const styleSheets = new Map<string, Promised<[HTMLLinkElement], []>>()

/** Adds a style sheet to the page, once. Later calls for the same path get the first result. */
export function includeCss(path: string): Promised<[link: HTMLLinkElement], []> {
  const known = styleSheets.get(path)
  if (known) return known
  const included = new Deferred<[HTMLLinkElement], []>()
  styleSheets.set(path, included)
  const link = document.createElement('link')
  link.rel = 'stylesheet'
  link.href = path
  link.onload = () => {
    log.debug(`CSS resource loaded: ${path}`)
    included.resolve(link)
  }
  link.onerror = () => {
    logMessage(level.SEVERE, 'zov.includeCss', 'MSG_FAILED_TO_LOAD', path)
    included.reject()
  }
  document.head.append(link)
  return included
}
