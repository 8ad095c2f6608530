/** Hears of failed requests and of the failed parts of answers. */
export type ErrorHandler = (request: any, response: any) => void

export function addErrorHandler(_handler: ErrorHandler): void {
  throw new Error('not built yet')
}

export function removeErrorHandler(_handler: ErrorHandler): void {
  throw new Error('not built yet')
}

export function notifyErrorHandlers(_request: unknown, _response: unknown): void {
  throw new Error('not built yet')
}
