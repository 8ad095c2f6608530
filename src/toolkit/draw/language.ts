const DEVICE_LANGUAGE = new Intl.NumberFormat().resolvedOptions().locale

/** The language that drawings write in: that of the page, or of the device when the page names none that is known. */
export function pageLanguage(): string {
  try {
    const [language] = Intl.getCanonicalLocales(globalThis.document?.documentElement.lang || [])
    return language ?? DEVICE_LANGUAGE
  } catch {
    return DEVICE_LANGUAGE
  }
}

/** Formats in the language of the page. To make one takes forty times as long as to write with it, so each is kept. */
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
