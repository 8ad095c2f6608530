/** Keys that carry meta information inside the records of the channel. */
export const constants = Object.freeze({
  KEY_PROPERTY: '.key',
  NULL_FLAG_PROPERTY: '.null',
  TYPE_PROPERTY: '.type',
  TRANSIENT_FLAG_PROPERTY: '.transient',
  EXCEPTION_FLAG_PROPERTY: '.exception',
  VALUE_REF_PROPERTY: '.valueref',
  WEAK_REFERENCE_PROPERTY: '.weakref',
  DEFERRED_PROPERTY: '.deferred',
})

/** A call of a static method of the Java layer. */
export interface ChannelRequest {
  classname: string
  method: string
  params: unknown[]
}

/** An expression text with its value: the unit of answers, writes and data changes. */
export interface NameValuePair<Value = any> {
  name: string
  value: Value
  '.type'?: string
  /** The value is the record of the exception that kept it from being read or written. */
  '.exception'?: boolean
  /** The value only refers to another expression. */
  '.valueref'?: unknown
}

/** How an asynchronous operation answers. */
export type Callback<Request = any, Response = any> = (request: Request, response: Response) => void

/** One callback, a list of them, or none. */
export type Callbacks<Request = any, Response = any> =
  Callback<Request, Response> | readonly (Callback<Request, Response> | null | undefined)[] | null | undefined

export function callbackList<Request, Response>(
  callbacks: Callbacks<Request, Response>,
): Callback<Request, Response>[] {
  return asList(callbacks).filter(callback => typeof callback === 'function')
}

/** A list as it is, anything else as a list of one, and nothing as an empty list. */
export function asList<Item>(items: Item | readonly Item[] | null | undefined): Item[]
export function asList(items: unknown): unknown[] {
  if (Array.isArray(items)) return items
  return items === undefined || items === null ? [] : [items]
}
