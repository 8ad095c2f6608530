import { moveElement } from './moving.ts'

/**
 * Brings the children of an element that lie between two others in step with a list, and removes what is not in it. As
 * few as possible are moved: what the user holds in his hand stays best where it is.
 */
export function arrange(
  elements: readonly HTMLElement[],
  parent: Element,
  { before, end }: { before: Element | null; end: Element | null },
  remove: (child: HTMLElement) => void,
): void {
  // Mostly little has changed, and the rest is not worth more than a look.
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

/** Puts elements before the next one. The places are those of the elements that are there already. */
function move(
  elements: readonly HTMLElement[],
  parent: Element,
  end: Element | null,
  places: ReadonlyMap<Element, number>,
): void {
  const staying = findAscending(elements.map(element => places.get(element)))
  const added = document.createDocumentFragment()
  let next = end
  // Neighbours come together: the browser takes long for each change of what is on screen.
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

/** Where the longest series of ascending numbers stands among others. */
function findAscending(numbers: readonly (number | undefined)[]): Set<number> {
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
