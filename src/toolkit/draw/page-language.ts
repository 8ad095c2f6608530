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
