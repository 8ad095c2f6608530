/** The attributes of one node that an update has changed, with their previous values. */
export class ZovAttributeChange {
  readonly #oldValues = new Map<string, unknown>()

  getChangedAttributeNames(): string[] {
    return [...this.#oldValues.keys()]
  }

  getOldValue(name: string): unknown {
    return this.#oldValues.get(name)
  }

  hasChanged(name: string): boolean {
    return this.#oldValues.has(name)
  }

  getSize(): number {
    return this.#oldValues.size
  }

  __addChangedAttribute(name: string, oldValue: unknown): void {
    this.#oldValues.set(name, oldValue)
  }
}

/** Whether no attributes other than these have changed. */
export function hasOnlyChanged(changes: ZovAttributeChange, ...names: string[]): boolean {
  return changes.getChangedAttributeNames().every(name => names.includes(name))
}
