import { moveElement } from './moving.ts'

/**
 * Arranges the children of an element that lie between two others as in a list, and removes those that are not in it.
 * As few as possible are moved: the user may be touching one of them.
 */
export function arrange(
  elements: readonly HTMLElement[],
  parent: Element,
  { before, end }: { before: Element | null; end: Element | null },
  remove: (child: HTMLElement) => void,
): void {
  // Usually little has changed, so the elements that match at both ends are skipped first.
  let first = before ? before.nextElementSibling : parent.firstElementChild
  let from = 0
  while (first && first !== end && first === elements[from]) {
    first = first.nextElementSibling
    from++
  }
  let next = end
  let to = elements.length
  const previous = () => (next ? next.previousElementSibling : parent.lastElementChild)
  while (to > from && previous() === elements[to - 1]) next = elements[--to]!

  const wanted = new Set<Element>(elements.slice(from, to))
  const places = new Map<Element, number>()
  while (first && first !== next) {
    const child = first as HTMLElement
    first = child.nextElementSibling
    if (wanted.has(child)) places.set(child, places.size)
    else remove(child)
  }
  move([...wanted] as HTMLElement[], parent, next, places)
}

/** Inserts elements before `end`. `places` has the positions of those that are already there. */
function move(
  elements: readonly HTMLElement[],
  parent: Element,
  end: Element | null,
  places: ReadonlyMap<Element, number>,
): void {
  const staying = findAscending(elements.map(element => places.get(element)))
  const added = document.createDocumentFragment()
  let next = end
  // Adjacent new elements are inserted together, as each change of the page is slow.
  const insert = () => {
    const first = added.firstElementChild
    parent.insertBefore(added, next)
    next = first ?? next
  }
  for (let at = elements.length - 1; at >= 0; at--) {
    const element = elements[at]!
    if (places.has(element)) {
      insert()
      if (!staying.has(at)) moveElement(element, parent, next)
      next = element
    } else added.prepend(element)
  }
  insert()
}

/** Returns the indexes of the longest ascending subsequence. */
function findAscending(numbers: readonly (number | undefined)[]): Set<number> {
  /** For each length, the index where the ascending subsequence with the lowest last number ends. */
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
