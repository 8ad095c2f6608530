/** Returns an own member of a record, or an element or the length of a list or text. Inherited members are ignored. */
export function memberOf(base: unknown, key: string): unknown {
  if (base === null || base === undefined || typeof base === 'function') return undefined
  return Object.hasOwn(base, key) ? (base as Record<string, unknown>)[key] : undefined
}

export function setMember(base: object, key: string, value: unknown): void {
  // Assigning to this key would replace the prototype of the record.
  if (key === '__proto__') {
    Object.defineProperty(base, key, { value, writable: true, enumerable: true, configurable: true })
  } else (base as Record<string, unknown>)[key] = value
}

/** Whether a value is the record that represents null in values of the Java layer. */
export function isNullMarker(value: unknown): boolean {
  return typeof value === 'object' && value !== null && (value as { '.null'?: unknown })['.null'] === true
}
