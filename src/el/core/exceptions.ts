const PACKAGE = 'quorix.tavoqv.framework.exception.'

/**
 * An exception that can also be sent over the channel: a record whose ".type" is the Java layer's class name. The Java
 * layer sends its own exceptions in the same form, so test for one with `isException`, not with `instanceof`.
 */
export class FrameworkException extends Error {
  readonly '.type': string
  readonly '.exception' = true
  override readonly name: string
  declare message: string

  constructor(name: string, message: string) {
    super(message)
    this['.type'] = PACKAGE + name
    this.name = name
    // The message of an `Error` is not enumerable, so it would be missing from the channel's JSON and from debug texts.
    Reflect.deleteProperty(this, 'message')
    this.message = message
  }
}

function exceptionType(name: string, defaultMessage = '') {
  return class extends FrameworkException {
    constructor(message?: string) {
      super(name, message || defaultMessage)
    }
  }
}

export class TavoException extends exceptionType('TavoException') {}
/** The native container did not answer a request in time. */
export class NotAnsweredException extends exceptionType('TavoException', 'The request was not answered.') {}
export class ELException extends exceptionType('ELException') {}
export class IllegalArgumentException extends exceptionType('IllegalArgumentException') {}
export class IndexOutOfBoundsException extends exceptionType('IndexOutOfBoundsException') {}
export class NoChannelAvailableException extends exceptionType(
  'NoChannelAvailableException',
  'Operation not supported in the current environment',
) {}
export class NullPointerException extends exceptionType('NullPointerException') {}
export class IllegalStateException extends exceptionType('IllegalStateException') {}
export class PropertyNotFoundException extends exceptionType('PropertyNotFoundException') {}
export class PropertyNotWritableException extends exceptionType('PropertyNotWritableException') {}
export class UnsupportedOperationException extends exceptionType('UnsupportedOperationException') {}
export class DataRangeNotPresentException extends exceptionType('DataRangeNotPresentException') {}
