/** Goes where the outcome leads. An outcome that is an expression is a method that answers the outcome. */
export function doNavigation(_outcome: string): void {
  throw new Error('not built yet')
}

/** Whether components react to the user: not during a page transition, not in a preview. */
export function acceptEvent(): boolean {
  throw new Error('not built yet')
}
