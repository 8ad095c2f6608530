import type { NameValuePair } from '#el'
import { getElValue } from '../model/expressions.ts'
import { getObjectValue } from '../utilities/values.ts'

/** Reads values, from the Java layer if they are not cached. */
export function readValues(expressions: string[]): Promise<NameValuePair[]> {
  return new Promise(resolve => getElValue(expressions).done((_request, pairs) => resolve(pairs)))
}

/** Reads one value. Returns `none` if the Java layer does not have it. */
export async function readValue<Value>(expression: string, none: Value): Promise<Value> {
  const [read] = await readValues([expression])
  return getObjectValue(read?.value) ?? none
}
