/** What a label takes of its axis. */
export interface LabelExtent {
  start: number
  end: number
}

/**
 * The least number of labels to leave out after each that stays, so that all neighbours lie at least a gap
 * apart. The first label always stays. The labels may run in either direction.
 */
export function labelsToSkip(labels: readonly LabelExtent[], gap: number): number {
  let skipped = 0
  while (hasTightPair(labels, skipped + 1, gap)) skipped++
  return skipped
}

function hasTightPair(labels: readonly LabelExtent[], step: number, gap: number): boolean {
  for (let i = step; i < labels.length; i += step) {
    const a = labels[i - step]!
    const b = labels[i]!
    if (Math.max(a.start, b.start) - Math.min(a.end, b.end) < gap) return true
  }
  return false
}
