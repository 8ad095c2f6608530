/** Returns the language that the web view reports, as a tag such as "pt-BR". */
export function getUserLanguage(): string | undefined {
  return globalThis.navigator?.language || undefined
}

/** Returns the language of this page: the query parameter "lang", as a tag or in Java's form "pt_BR", else the user's. */
export function getPageLanguage(): string | undefined {
  const wanted = new URLSearchParams(globalThis.location?.search).get('lang')?.replaceAll('_', '-')
  return wanted && isLanguageTag(wanted) ? wanted : getUserLanguage()
}

/** Returns the default locale for dates and numbers. */
export function userLocale(): string {
  try {
    return Intl.getCanonicalLocales(getPageLanguage())[0] ?? 'en'
  } catch {
    return 'en'
  }
}

/** Whether a text is a language tag. Nothing else may become part of a file's address, or reach formats, which throw. */
function isLanguageTag(text: string): boolean {
  try {
    return Intl.getCanonicalLocales(text).length > 0
  } catch {
    return false
  }
}

/** Converts a language tag to the form used in file names and by the Java layer: "pt-br" becomes "pt_BR". */
export function getJavaLanguage(tag: string = getPageLanguage() ?? ''): string {
  const [language = '', country, ...variant] = tag.split('-')
  if (country === undefined) return tag
  return [language, country.toUpperCase(), ...(variant.length ? [variant.join('-')] : [])].join('_')
}

/** The languages into which texts and place names are translated, as written in the names of their files. */
export const TRANSLATIONS: readonly string[] =
  'ar cs da de el es fi fr hu it iw ja ko nl no pl pt pt_BR ro ru sk sv th tr zh_CN zh_TW'.split(' ')

/** Languages whose tag in web views differs from the one in file names. */
const FILE_LANGUAGES = new Map([
  ['he', 'iw'],
  ['nb', 'no'],
  ['zh_HANS', 'zh_CN'],
  ['zh_HANT', 'zh_TW'],
])

/** Returns the language as written in the file names for a locale: "fr-CA" gives "fr_CA", "he" gives "iw". */
export function getFileLanguage(locale: string): string {
  const language = getJavaLanguage(locale)
  return FILE_LANGUAGES.get(language) ?? language
}

/**
 * Returns the translation to use for a language: "de-AT" gives "de", "zh-Hant-TW" gives "zh_TW". English and languages
 * without a translation give null.
 */
export function findTranslation(tag: string = getPageLanguage() ?? 'en'): string | null {
  const languages = generateLocaleList(tag, false).map(getFileLanguage)
  return languages.findLast(language => TRANSLATIONS.includes(language)) ?? null
}

/** Returns the locales to try for a tag, the most specific last. The first is English, the fallback for everyone. */
export function generateLocaleList(tag: string, withVariant: boolean): string[] {
  const [language, country, variant] = splitLocale(getJavaLanguage(tag))
  const locales = tag.startsWith('en') ? [] : ['en-US']
  locales.push(language)
  if (country !== null) locales.push(`${language}-${country}`)
  if (variant !== null && withVariant) locales.push(`${language}-${country}-${variant}`)
  return locales
}

/** Splits a locale in Java form into language, country and variant. */
export function splitLocale(locale: string): [string, string | null, string | null] {
  const [language = '', country = null, ...variant] = locale.split('_')
  return [language, country, variant.length ? variant.join('_') : null]
}
