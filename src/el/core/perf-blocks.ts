/** The open blocks of all callers, nested in the order of the calls. */
let depth = 0
/** Blocks from this depth on are counted, not recorded. */
let maxDepth = 9
/** At index k, the number of the latest record at depth k + 1. */
const counters: number[] = []

export function getCurrentDepth(): number {
  return depth
}

export function getMaxDepth(): number {
  return maxDepth
}

export function setMaxDepth(newDepth: number): void {
  maxDepth = newDepth
}

/** Enters blocks, or leaves them with a negative offset. Any number may be open: reads wait in parallel. */
export function adjustScopeLevel(offset: number): void {
  if (offset < 0 && counters[depth + 1]) counters[depth + 1] = 0
  depth += offset
}

/** The place of a new record in the tree of blocks, such as "1.2.0". A "STOP" has the number of its "START". */
export function getNextSequenceId(type?: string): string {
  if (depth > 0 && type !== 'STOP') counters[depth - 1] = (counters[depth - 1] ?? 0) + 1
  const numbers = Array.from({ length: maxDepth }, (_, index) => (index < depth ? (counters[index] ?? 0) : 0))
  return numbers.join('.')
}

/** Begins to count anew in the block that is open. */
export function restartNumbers(): void {
  counters[depth] = 0
}
