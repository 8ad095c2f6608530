/** Returns a value as log lines show it: " {a: 1; b: [0: true]; }". Functions are left out. */
export function debugText(value: unknown): string {
  if (Array.isArray(value)) {
    return ` ${value.map((item, index) => `[${index}:${debugText(item)}]`).join('')}`
  }
  if (typeof value === 'object') {
    const members = Object.entries(value ?? {}).filter(([, member]) => typeof member !== 'function')
    return ` {${members.map(([name, member]) => `${name}:${debugText(member)}; `).join('')}}`
  }
  return ` ${String(value)}`
}

/** Converts a value to a string, even when it is a record without a working `toString`. */
export function textOf(value: unknown): string {
  try {
    return String(value)
  } catch {
    return Object.prototype.toString.call(value)
  }
}
