/** Called with the request and the response of an asynchronous operation. */
export type Callback<Request = any, Response = any> = (request: Request, response: Response) => void

/** One callback, a list of them, or none. */
export type Callbacks<Request = any, Response = any> =
  Callback<Request, Response> | readonly (Callback<Request, Response> | null | undefined)[] | null | undefined

export function callbackList(callbacks: unknown): Callback[] {
  return asList(callbacks as Callbacks).filter(callback => typeof callback === 'function')
}

/** Calls all callbacks, even if one of them throws. */
export function callAll(
  callbacks: readonly Callback[],
  request: unknown,
  response: unknown,
  onError?: (error: unknown, index: number) => void,
): void {
  callbacks.forEach((callback, index) => {
    try {
      callback(request, response)
    } catch (error) {
      onError?.(error, index)
    }
  })
}

/** Returns a list as it is, null and undefined as an empty list, and anything else as a list of one item. */
export function asList<Item>(items: Item | readonly Item[] | null | undefined): Item[]
export function asList(items: unknown): unknown[] {
  if (Array.isArray(items)) return items
  return items === undefined || items === null ? [] : [items]
}
