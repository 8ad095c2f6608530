/** A nested namespace object, as the native container and application scripts see it. */
type Namespace = Record<string, unknown>

/** Returns the namespace object at a dotted path under the global object. Missing objects are created. */
export function namespace(path: string): Namespace {
  let current = globalThis as unknown as Namespace
  for (const name of path.split('.')) {
    current = (current[name] ??= {}) as Namespace
  }
  return current
}

/**
 * Publishes members under a dotted path. Accessors stay accessors, so that a value set from outside reaches the state
 * of the module that publishes them.
 */
export function publish(path: string, members: object): void {
  Object.defineProperties(namespace(path), Object.getOwnPropertyDescriptors(members))
}
