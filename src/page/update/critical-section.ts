/** Holds back page displays, data changes and page events, so that an animation keeps its elements. */
export function pauseUIChanges(): void {
  throw new Error('not built yet')
}

/** Ends one pause. What has waited runs when no pause is left. */
export function resumeUIChanges(): void {
  throw new Error('not built yet')
}
