import type { NameValuePair } from '#el'
import { getElValue } from '../model/expressions.ts'
import { getObjectValue } from '../utilities/values.ts'

/** Reads values from the Java layer where the cache lacks them. */
export function readValues(expressions: string[]): Promise<NameValuePair[]> {
  return new Promise(resolve => getElValue(expressions).done((_request, pairs) => resolve(pairs)))
}

/** One value, or what stands for it while the Java layer has none. */
export async function readValue<Value>(expression: string, none: Value): Promise<Value> {
  const [read] = await readValues([expression])
  return getObjectValue(read?.value) ?? none
}
