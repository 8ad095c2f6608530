import type { Callbacks, ChannelRequest, NameValuePair } from './protocol.ts'

/**
 * Reads the values of expressions: from the cache when all of them are there, else in one request to the Java
 * layer. The callbacks get the list of pairs; from the cache they run before it returns.
 */
export function getValue(
  expressions: string | readonly string[],
  success: Callbacks<string[] | ChannelRequest, NameValuePair[]>,
  failed?: Callbacks<string[] | ChannelRequest, unknown>,
  eatErrors?: boolean,
): void
/** The value of a property as the resolvers see it. */
export function getValue(base: unknown, property: string | number): any
export function getValue(..._args: unknown[]): unknown {
  throw new Error('not built yet')
}

/** Writes values into the cache and, where there is one, the Java layer. */
export function setValue(
  pairs: NameValuePair | NameValuePair[],
  success: Callbacks<NameValuePair[] | ChannelRequest, unknown>,
  failed: Callbacks<NameValuePair[] | ChannelRequest, unknown>,
): void
export function setValue(base: unknown, property: string | number, value: unknown): void
export function setValue(..._args: unknown[]): void {
  throw new Error('not built yet')
}

/** Calls the method that a method expression names in the Java layer. */
export function invoke(
  _expression: string,
  _params: readonly unknown[],
  _returnType: string | null,
  _types: readonly string[],
  _success: Callbacks<ChannelRequest, unknown>,
  _failed: Callbacks<ChannelRequest, unknown>,
): void {
  throw new Error('not built yet')
}
