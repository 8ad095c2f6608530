/** Returns random whole numbers from 0 to below an end. */
export type Random = (end: number) => number

/** Creates a random number generator that returns the same numbers for the same seed. */
export function createRandom(seed: number): Random {
  let state = seed
  return end => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) % end
  }
}
