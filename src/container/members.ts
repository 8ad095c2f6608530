/**
 * Returns a member of a bean, a record or a list, as expressions see it. Members that every object has, such as
 * `constructor`, are excluded. For a missing member, records return null and beans throw an error.
 */
export function getMember(base: unknown, key: string): unknown {
  if (base === null || base === undefined) return null
  if (base instanceof Date && key === 'time') return base.getTime()
  if (base instanceof Map) return base.get(key) ?? null
  if (findProperty(base, key)) return (base as Record<string, unknown>)[key]
  if (isBean(base)) throw new Error(`${base.constructor.name} has no property "${key}".`)
  return null
}

export function setMember(base: unknown, key: string, value: unknown): void {
  if (typeof base !== 'object' || base === null) throw new Error(`There is no object to set "${key}" of.`)
  if (base instanceof Map) base.set(key, value)
  else if (findProperty(base, key)) (base as Record<string, unknown>)[key] = value
  else if (isBean(base)) throw new Error(`${base.constructor.name} has no property "${key}".`)
  else Object.defineProperty(base, key, { value, writable: true, enumerable: true, configurable: true })
}

export function findProperty(base: unknown, key: string): PropertyDescriptor | undefined {
  for (const owner of ownersOf(base)) {
    const property = Object.getOwnPropertyDescriptor(owner, key)
    const isClass = key === 'constructor' && typeof property?.value === 'function'
    if (property && !isClass) return property
  }
  return undefined
}

/** Returns the names of the members that can be read: the object's own properties and the getters of its classes. */
export function readableMembers(base: object): string[] {
  const names = new Set(Object.keys(base))
  for (const owner of ownersOf(base)) {
    for (const [name, { get }] of Object.entries(Object.getOwnPropertyDescriptors(owner))) {
      if (get) names.add(name)
    }
  }
  return [...names]
}

/** Yields the object itself and its prototypes, except `Object.prototype`. */
function* ownersOf(base: unknown): Generator<object> {
  for (let owner = Object(base); owner && owner !== Object.prototype; owner = Object.getPrototypeOf(owner)) {
    yield owner
  }
}

function isBean(value: unknown): value is object {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false
  const prototype = Object.getPrototypeOf(value)
  return prototype !== null && prototype !== Object.prototype
}
