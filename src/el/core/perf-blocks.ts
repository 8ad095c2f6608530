/** The number of open blocks, counted over all callers. */
let depth = 0
/** Blocks at this depth or deeper are counted but not recorded. */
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

/** Enters blocks, or leaves them if the offset is negative. Any number may be open, as reads run in parallel. */
export function adjustScopeLevel(offset: number): void {
  if (offset < 0 && counters[depth + 1]) counters[depth + 1] = 0
  depth += offset
}

/** Returns the position of a new record in the tree of blocks, such as "1.2.0". A "STOP" has that of its "START". */
export function getNextSequenceId(type?: string): string {
  if (depth > 0 && type !== 'STOP') counters[depth - 1] = (counters[depth - 1] ?? 0) + 1
  const numbers = Array.from({ length: maxDepth }, (_, index) => (index < depth ? (counters[index] ?? 0) : 0))
  return numbers.join('.')
}

/** Restarts the numbering within the current block. */
export function restartNumbers(): void {
  counters[depth] = 0
}
