/** Adds one message to the page's message box, and shows the box. */
export function addMessage(
  _severity: string | null | undefined,
  _summary: string,
  _detail?: string | null,
  _clientId?: string | null,
): void {
  throw new Error('not built yet')
}

/** Shows any error to the user: a converter's, a script's or the Java layer's. */
export function errorHandlerImpl(_request: unknown, _response: unknown): void {
  throw new Error('not built yet')
}
