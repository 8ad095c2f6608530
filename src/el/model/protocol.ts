/** The keys of metadata in the records of the channel. */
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

/** An expression with its value, as used in responses, writes and data changes. */
export interface NameValuePair<Value = any> {
  name: string
  value: Value
  '.type'?: string
  /** Set if the value could not be read or written. `value` is then the record of the exception. */
  '.exception'?: boolean
  /** The value only refers to another expression. */
  '.valueref'?: unknown
}

/** The Java classes that hold the model and the rows of its collections. */
export const MODEL = 'quorix.tavoqv.framework.api.Model'
export const ITERATOR_HANDLER = 'quorix.tavoqv.bindings.iterator.IteratorHandler'
