/** A table as a script may hold it: in ASCII alone, so that it reads the same whatever character set a page has. */
export function asciiJson(table: unknown): string {
  return JSON.stringify(table).replace(
    /[\u007f-\uffff]/g,
    unit => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
}
