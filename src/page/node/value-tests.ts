/** Flags come as booleans from scripts, as texts from page documents, and as either or numbers from the model. */
export function isValueTrue(value: unknown): boolean {
  return value === true || value === 'true' || value === 1 || value === '1'
}

export function isValueFalse(value: unknown): boolean {
  return value === false || value === 'false' || value === 0 || value === '0'
}
