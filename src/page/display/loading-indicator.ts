/** Covers the page until as many calls of {@link hideLoadingIndicator} have come. */
export function showLoadingIndicator(): void {
  throw new Error('not built yet')
}

export function hideLoadingIndicator(): void {
  throw new Error('not built yet')
}
