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

/** The Java classes that hold the model and the rows of its collections. */
export const MODEL = 'quorix.tavoqv.framework.api.Model'
export const ITERATOR_HANDLER = 'quorix.tavoqv.bindings.iterator.IteratorHandler'
