import { localModel } from './local-model.ts'

/** Records that hold some values of an owner that has not been read as a whole. */
const fragments = new WeakSet<object>()

/** Notes that there may be more of a record than is known. Answers the record. */
export function asFragment<Value>(record: Value): Value {
  if (typeof record === 'object' && record !== null) fragments.add(record)
  return record
}

/** Whether the Java layer may know more of this record. Without a Java layer the cache is all there is. */
export function isFragment(value: unknown): boolean {
  return typeof value === 'object' && value !== null && fragments.has(value) && localModel.isJavaAvailable()
}
