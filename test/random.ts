/** Creates a random number generator that returns the same numbers for the same seed, from 0 to below `end`. */
export function createRandom(seed: number): (end: number) => number {
  let state = seed
  return end => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31
    return Math.floor((state / 2 ** 31) * end)
  }
}
