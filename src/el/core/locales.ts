/** The language that the web view reports, as a tag such as "pt-BR". */
export function getUserLanguage(): string | undefined {
  return globalThis.navigator?.language || undefined
}

/** The language of this page: the address key "lang" when it holds a language tag, else the user's. */
export function getPageLanguage(): string | undefined {
  const wanted = new URLSearchParams(globalThis.location?.search).get('lang')
  return wanted && isLanguageTag(wanted) ? wanted : getUserLanguage()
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
