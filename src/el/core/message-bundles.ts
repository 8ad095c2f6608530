import { getFileLanguage, getUserLanguage } from './locales.ts'
import { Framework, format, type Level, level } from './logging.ts'
import { loadJavaScriptByLocale } from './script-loading.ts'

export const TAVOInfoBundleName = 'TAVOInfoBundle'
export const TAVOErrorBundleName = 'TAVOErrorBundle'

/**
 * The loaded catalogs by name, each a table of texts by key. This object is also the published resource namespace: a
 * catalog script stores its table there, either under its own file name or under the name of the bundle.
 */
export const bundles: Record<string, unknown> = {}

/**
 * Loads a catalog in the background, for the most specific locale that has one. If the list also contains English, the
 * English catalog provides the texts that the translation lacks. Locales are removed from the list as they are tried.
 */
export function loadMessageBundle(
  bundleName: string,
  basePath: string,
  locales: string[] = [getUserLanguage() ?? 'en'],
): void {
  const log = (wanted: Level, message: string) =>
    Framework.logp(wanted, 'tavo.qv.resource', 'loadMessageBundle', message)
  const register = (locale: string) => {
    const table = bundles[fileName(bundleName, locale)]
    if (table) bundles[bundleName] = table
    return Boolean(bundles[bundleName])
  }
  loadGenericMessageBundle(bundleName, basePath, locales, register, locale => {
    if (locale === null) {
      log(level.WARNING, `Failed to load ${bundleName}`)
      return
    }
    log(level.INFO, `Loaded message bundle ${bundleName} for locale ${locale}`)
    const english = locales.find(isEnglish)
    if (english && !isEnglish(locale)) completeBundle(bundleName, basePath, english)
  })
}

/** Adds the English texts for the keys that the loaded translation lacks. */
function completeBundle(bundleName: string, basePath: string, english: string): void {
  const translation = bundles[bundleName]
  const complete = () => {
    bundles[bundleName] = Object.assign({}, bundles[bundleName], translation)
    return true
  }
  loadGenericMessageBundle(bundleName, basePath, [english], complete, () => {})
}

/** Loads the two catalogs shared by the core services, the expressions and the model. */
export function loadTAVOMessageBundles(basePath: string, locales: readonly string[]): void {
  loadMessageBundle(TAVOInfoBundleName, basePath, [...locales])
  loadMessageBundle(TAVOErrorBundleName, basePath, [...locales])
}

export function loadGenericMessageBundle(
  bundleName: string,
  basePath: string,
  locales: string[],
  test: (locale: string) => boolean,
  done: (locale: string | null) => void,
): void {
  const addressOf = (locale: string) => `${basePath}/resource/${fileName(bundleName, locale)}.js`
  loadJavaScriptByLocale(locales, addressOf, test, done)
}

function fileName(bundleName: string, locale: string): string {
  return isEnglish(locale) ? bundleName : `${bundleName}_${getFileLanguage(locale)}`
}

function isEnglish(locale: string): boolean {
  return locale.startsWith('en')
}

/** Returns the text of a key with its placeholders filled. If there is none, returns null and logs an error. */
export function getInfoString(bundleName: string, key: string, ...args: unknown[]): string | null {
  return getResourceStringImpl(bundleName, key, args)
}

export function getErrorId(bundleName: string, key: string): string | null {
  return getResourceStringImpl(bundleName, `${key}__ID`)
}

export function getErrorCause(bundleName: string, key: string, ...args: unknown[]): string | null {
  return getResourceStringImpl(bundleName, `${key}_CAUSE`, args)
}

export function getErrorAction(bundleName: string, key: string, ...args: unknown[]): string | null {
  return getResourceStringImpl(bundleName, `${key}_ACTION`, args)
}

export function getResourceStringImpl(
  bundleName: string,
  key: string,
  args: readonly unknown[] = [],
): string | null {
  const table = member(bundles, bundleName)
  const text = member(table, key)
  if (typeof text === 'string') return format(text, ...args)
  const missing = table ? `message key ${key} for bundle ${bundleName}` : `message bundle ${bundleName}`
  Framework.logp(level.SEVERE, 'tavo', 'getResourceStringImpl', `Unable to find ${missing}`)
  return null
}

function member(table: unknown, name: string): unknown {
  return table && Object.hasOwn(table, name) ? (table as Record<string, unknown>)[name] : undefined
}

/** Logs a catalog text. The text is only looked up when the level is enabled. */
export function logInfoResource(
  bundleName: string,
  wanted: Level,
  methodName: string,
  key: string,
  ...args: unknown[]
): void {
  logResourceImpl(wanted, methodName, bundleName, key, args)
}

export function logResourceImpl(
  wanted: Level,
  methodName: string,
  bundleName: string,
  key: string,
  args: readonly unknown[],
): void {
  if (!Framework.isLoggable(wanted)) return
  Framework.logp(wanted, 'tavo', methodName, getResourceStringImpl(bundleName, key, args))
}

/** Logs a catalog error and throws its id and text as a string. */
export function logAndThrowErrorResource(
  bundleName: string,
  methodName: string,
  key: string,
  ...args: unknown[]
): never {
  const message = getResourceStringImpl(bundleName, key, args)
  Framework.logp(level.SEVERE, 'tavo', methodName, message)
  throw `${getErrorId(bundleName, key)}: ${message}`
}
