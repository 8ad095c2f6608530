import type { Callbacks, NameValuePair } from './protocol.ts'

type Pairs = NameValuePair | NameValuePair[]

/**
 * The cached value of an expression, or nothing when the cache cannot answer. While a get-value batch is open,
 * the terms that are missing join it.
 */
export function getLocalValue(_expression: string): any {
  throw new Error('not built yet')
}

/** Writes values into the cache alone. The callbacks run before it returns. */
export function setLocalValue(
  pairs: Pairs,
  success: Callbacks<NameValuePair[], NameValuePair[]>,
  failed: Callbacks<NameValuePair[], unknown>,
): void
export function setLocalValue(base: unknown, property: string | number, value: unknown): void
export function setLocalValue(..._args: unknown[]): void {
  throw new Error('not built yet')
}

/** Makes or replaces a root variable. Nobody is told. */
export function addVariable(_name: string, _value: unknown): void {
  throw new Error('not built yet')
}

export function removeVariable(_name: string): void {
  throw new Error('not built yet')
}

/** Makes or replaces a root variable and tells the listeners of its name. */
export function setVariable(_name: string, _value: unknown): void {
  throw new Error('not built yet')
}
