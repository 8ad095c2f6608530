import type { Promised } from '#base'
import type { NameValuePair } from '#el'

/**
 * Reads expressions. Never rejects: a value that cannot be had is the null marker. The second value has one pair for
 * each expression.
 */
export function getElValue(
  _expressions: string | string[],
  _ignoreErrors?: boolean,
): Promised<[request: unknown, values: NameValuePair[]], []> {
  throw new Error('not built yet')
}

/** Writes to the model. Rejects with the request and the exception. */
export function setElValue(_pairs: NameValuePair | NameValuePair[]): Promised {
  throw new Error('not built yet')
}

/** Invokes a method of the Java layer; the result is the method's. */
export function invokeEl(
  _expression: string | null | undefined,
  _params: unknown[],
  _returnType?: string,
  _paramTypes?: string[],
): Promised {
  throw new Error('not built yet')
}

/** The expressions in a text, each once. */
export function getElsFromString(_text: string | null | undefined): string[] {
  throw new Error('not built yet')
}
