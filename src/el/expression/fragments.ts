import { localModel } from './local-model.ts'

/** Records that hold a value whose owner has not been read. */
const fragments = new WeakSet<object>()

/** A record to be filled with what is known of an owner. */
export function createFragment(): object {
  const fragment = {}
  fragments.add(fragment)
  return fragment
}

/** Whether the Java layer may know more of this record. Without a Java layer the cache is all there is. */
export function isFragment(value: unknown): boolean {
  return typeof value === 'object' && value !== null && fragments.has(value) && localModel.isJavaAvailable()
}
