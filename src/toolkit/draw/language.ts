const DEVICE_LANGUAGE = new Intl.NumberFormat().resolvedOptions().locale

/** Returns the language of texts in drawings: that of the page or, if this is missing or invalid, of the device. */
export function pageLanguage(): string {
  try {
    const [language] = Intl.getCanonicalLocales(globalThis.document?.documentElement.lang || [])
    return language ?? DEVICE_LANGUAGE
  } catch {
    return DEVICE_LANGUAGE
  }
}

/** Return formats in the language of the page. They are cached: creating one takes forty times as long as using it. */
export const numberFormat = keepFormats(Intl.NumberFormat)
export const timeFormat = keepFormats(Intl.DateTimeFormat)

function keepFormats<Options, Format>(
  Format: new (language: string, options: Options) => Format,
): (options: Options) => Format {
  const formats = new Map<string, Format>()
  return options => {
    const language = pageLanguage()
    const key = language + JSON.stringify(options)
    const format = formats.get(key) ?? new Format(language, options)
    formats.set(key, format)
    return format
  }
}
