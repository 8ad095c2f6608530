/** The language that the web view reports, as a tag such as "pt-BR". */
export function getUserLanguage(): string | undefined {
  return globalThis.navigator?.language || undefined
}

/** The language of this page: the address key "lang" when it holds a language tag, else the user's. */
export function getPageLanguage(): string | undefined {
  const wanted = new URLSearchParams(globalThis.location?.search).get('lang')
  return wanted && isLanguageTag(wanted) ? wanted : getUserLanguage()
}

/** The locale that dates and numbers are written in when none is given. */
export function userLocale(): string {
  try {
    return Intl.getCanonicalLocales(getPageLanguage()?.replaceAll('_', '-'))[0] ?? 'en'
  } catch {
    return 'en'
  }
}

/** Anything else must not become part of a file's address. */
function isLanguageTag(text: string): boolean {
  return /^[a-z]{2,8}([-_][a-z0-9]{1,8})*$/i.test(text)
}

/** The form of file names and of the Java layer: "pt-br" becomes "pt_BR". */
export function getJavaLanguage(tag: string = getPageLanguage() ?? ''): string {
  const [language = '', country, ...variant] = tag.split('-')
  if (country === undefined) return tag
  return [language, country.toUpperCase(), ...(variant.length ? [variant.join('-')] : [])].join('_')
}

/** The languages that texts and names are translated into, as the names of their files end. */
export const TRANSLATIONS: readonly string[] =
  'ar cs da de el es fi fr hu it iw ja ko nl no pl pt pt_BR ro ru sk sv th tr zh_CN zh_TW'.split(' ')

/** What web views call otherwise than the files do. */
const FILE_LANGUAGES = new Map([
  ['he', 'iw'],
  ['nb', 'no'],
  ['zh_HANS', 'zh_CN'],
  ['zh_HANT', 'zh_TW'],
])

/** How the file for a locale is called: "fr-CA" gives "fr_CA", "he" gives "iw". */
export function getFileLanguage(locale: string): string {
  const language = getJavaLanguage(locale)
  return FILE_LANGUAGES.get(language) ?? language
}

/** The translation that serves a language: "de-AT" gives "de", "zh-Hant-TW" gives "zh_TW", English gives null. */
export function findTranslation(tag: string = getPageLanguage() ?? 'en'): string | null {
  const languages = generateLocaleList(tag, false).map(getFileLanguage)
  return languages.findLast(language => TRANSLATIONS.includes(language)) ?? null
}

/** The locales to try for a tag, the most specific last; English is what everybody gets in the end. */
export function generateLocaleList(tag: string, withVariant: boolean): string[] {
  const [language, country, variant] = splitLocale(getJavaLanguage(tag))
  const locales = tag.startsWith('en') ? [] : ['en-US']
  locales.push(language)
  if (country !== null) locales.push(`${language}-${country}`)
  if (variant !== null && withVariant) locales.push(`${language}-${country}-${variant}`)
  return locales
}

/** Language, country and variant of a locale in Java form. */
export function splitLocale(locale: string): [string, string | null, string | null] {
  const [language = '', country = null, ...variant] = locale.split('_')
  return [language, country, variant.length ? variant.join('_') : null]
}
