/** Normalises a text for comparison: lower case, ASCII digits, ordinary spaces and no direction marks. */
export function foldText(text: string, locale: string): string {
  const digits = [...new Intl.NumberFormat(locale, { useGrouping: false }).format(9876543210)].reverse()
  return text
    .replace(/\p{Cf}/gu, '')
    .replace(/\s+/g, ' ')
    .replace(/\p{Nd}/gu, digit => String(digits.includes(digit) ? digits.indexOf(digit) : digit))
    .toLocaleLowerCase(locale)
}

/** Escapes a text for use in a regular expression. */
export function escapeText(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
}
