/** Flags are booleans in scripts and text in page documents. In the model they may be either, or numbers. */
export function isValueTrue(value: unknown): boolean {
  return value === true || value === 'true' || value === 1 || value === '1'
}

export function isValueFalse(value: unknown): boolean {
  return value === false || value === 'false' || value === 0 || value === '0'
}
