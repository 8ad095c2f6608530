/** An own member of a record, an element or the length of a list or text; nothing of what they inherit. */
export function memberOf(base: unknown, key: string): unknown {
  if (base === null || base === undefined || typeof base === 'function') return undefined
  return Object.hasOwn(base, key) ? (base as Record<string, unknown>)[key] : undefined
}

export function setMember(base: object, key: string, value: unknown): void {
  // Assigned, this one key would change what the record inherits.
  if (key === '__proto__') {
    Object.defineProperty(base, key, { value, writable: true, enumerable: true, configurable: true })
  } else (base as Record<string, unknown>)[key] = value
}

/** The record that stands for null in values of the Java layer. */
export function isNullMarker(value: unknown): boolean {
  return typeof value === 'object' && value !== null && (value as { '.null'?: unknown })['.null'] === true
}
