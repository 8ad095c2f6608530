import { moveElement } from '#page'

/**
 * Puts elements before another one, in their order. As few as possible are moved: what the user holds in his hand stays
 * best where it is.
 */
export function arrange(elements: readonly HTMLElement[], parent: Element, end: Element | null): void {
  const places = new Map(Array.from(parent.children, (child, place) => [child, place]))
  const staying = findAscending(elements.map(element => places.get(element)))
  let next = end
  for (let at = elements.length - 1; at >= 0; at--) {
    const element = elements[at]!
    if (!places.has(element)) parent.insertBefore(element, next)
    else if (!staying.has(at)) moveElement(element, parent, next)
    next = element
  }
}

/** Where the longest series of ascending numbers stands among others. */
export function findAscending(numbers: readonly (number | undefined)[]): Set<number> {
  /** For each length, where the series of that length with the lowest end has its end. */
  const ends: number[] = []
  const before = new Map<number, number | undefined>()
  for (const [at, number] of numbers.entries()) {
    if (number === undefined) continue
    let [low, high] = [0, ends.length]
    while (low < high) {
      const middle = (low + high) >> 1
      if (numbers[ends[middle]!]! < number) low = middle + 1
      else high = middle
    }
    before.set(at, ends[low - 1])
    ends[low] = at
  }
  const found = new Set<number>()
  for (let at = ends.at(-1); at !== undefined; at = before.get(at)) found.add(at)
  return found
}
