/** The page runtime's own console log. `debug` writes only when the page's address asks for it. */
export const log = {
  debug(_text: string): void {
    throw new Error('not built yet')
  },
  error(_text: string): void {
    throw new Error('not built yet')
  },
  warn(_text: string): void {
    throw new Error('not built yet')
  },
}
