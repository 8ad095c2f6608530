/** Serializes a table as JSON in pure ASCII, so that a script with it works whatever character set a page has. */
export function asciiJson(table: unknown): string {
  return JSON.stringify(table).replace(
    /[\u007f-\uffff]/g,
    unit => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
}
