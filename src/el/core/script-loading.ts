import { debugText } from './debug-text.ts'
import { Framework, level } from './logging.ts'

const CLASS = 'tavo.qv.internal.resource'
const METHOD = 'loadJavaScriptByLocale'

/**
 * Adds a classic script to the page. Scripts run in the order in which they were added, except those from other
 * servers, which must not hold up the rest.
 */
export function loadJavaScript(
  address: string,
  onLoad: () => void,
  onError: () => void,
  isFromElsewhere = false,
): HTMLScriptElement {
  const script = document.createElement('script')
  script.src = address
  script.async = isFromElsewhere
  script.onload = onLoad
  script.onerror = onError
  document.head.append(script)
  return script
}

/**
 * Loads the script of the most specific locale that has one. The list is tried from its end, and each locale is removed
 * from it. A script is accepted if `test` returns true after it has run. `done` is called with the locale, or with null
 * when no script was accepted.
 */
export function loadJavaScriptByLocale(
  locales: string[],
  addressOf: (locale: string) => string,
  test: (locale: string) => boolean,
  done: (locale: string | null) => void,
): void {
  const locale = locales.pop()
  if (locale === undefined) {
    done(null)
    return
  }
  const address = addressOf(locale)
  if (Framework.isLoggable(level.FINER)) {
    Framework.logp(level.FINER, CLASS, METHOD, `url: ${address} locales: ${debugText(locales)}`)
  }
  const next = () => {
    const folder = location.pathname.slice(0, location.pathname.lastIndexOf('/'))
    Framework.logp(level.WARNING, CLASS, METHOD, `Failed to load ${address} from ${folder}`)
    loadJavaScriptByLocale(locales, addressOf, test, done)
  }
  const loaded = () => {
    if (!test(locale)) return next()
    Framework.logp(level.INFO, CLASS, METHOD, `Loaded ${address}`)
    done(locale)
  }
  loadJavaScript(address, loaded, next)
}
