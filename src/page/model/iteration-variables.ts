/** A row variable that an element keeps for callbacks that come after rendering. */
export interface StoredVariable {
  name: string
  value: unknown
}

export function storeVariable(_element: JQuery, _name: string, _value: unknown): void {
  throw new Error('not built yet')
}

/** Defines the variables that the element and its ancestors keep. Hand the answer to {@link tearDownContext}. */
export function restoreContext(_element: Element): StoredVariable[] {
  throw new Error('not built yet')
}

export function tearDownContext(_variables: readonly StoredVariable[]): void {
  throw new Error('not built yet')
}
