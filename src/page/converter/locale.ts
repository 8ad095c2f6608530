/** A text as it is compared: lower case, ASCII digits, one kind of space and no marks of direction. */
export function foldText(text: string, locale: string): string {
  const digits = [...new Intl.NumberFormat(locale, { useGrouping: false }).format(9876543210)].reverse()
  return text
    .replace(/\p{Cf}/gu, '')
    .replace(/\s+/g, ' ')
    .replace(/\p{Nd}/gu, digit => String(digits.includes(digit) ? digits.indexOf(digit) : digit))
    .toLocaleLowerCase(locale)
}

/** A text as the source of a regular expression that matches just it. */
export function escapeText(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
}
