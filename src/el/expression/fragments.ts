import { localModel } from './local-model.ts'

/** Records that are known only in part: some of their values have been read, but never the whole. */
const fragments = new WeakSet<object>()

/** Marks a record as known only in part, and returns it. */
export function asFragment<Value>(record: Value): Value {
  if (typeof record === 'object' && record !== null) fragments.add(record)
  return record
}

/** Whether the Java layer may know more of a record. Without a Java layer, the cache is all there is. */
export function isFragment(value: unknown): boolean {
  return typeof value === 'object' && value !== null && fragments.has(value) && localModel.isJavaAvailable()
}
