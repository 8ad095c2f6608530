import type { Point, Polygon } from './geometry.ts'

/** `[x, y, width, height]` in whole units. */
export type Box = [x: number, y: number, width: number, height: number]

/** Cells along the longer side of an area. More would take time, and labels do not need them. */
const CELLS = 160

/** In the units of a map that is as wide as a tablet. */
const LETTER_WIDTH = 52

/** Returns the largest upright rectangle on one of the islands, or a wide one if only that has room for the name. */
export function labelBox(polygons: Polygon[], name: string): Box {
  const hasRoom = ([, , width]: Box) => width >= name.length * LETTER_WIDTH
  const largest = largestBox(polygons)
  if (hasRoom(largest)) return largest
  const wide = bestBox(polygons, (width, height) => width * Math.min(height, width / 6))
  return hasRoom(wide) ? wide : largest
}

export const largestBox = (polygons: Polygon[]): Box => bestBox(polygons, (width, height) => width * height)

/** Rates a box by its sides. */
type Worth = (width: number, height: number) => number

function bestBox(polygons: Polygon[], worthOf: Worth): Box {
  const worth = ([, , width, height]: Box) => worthOf(width, height)
  const boxes = polygons.map(polygon => bestBoxOn(polygon, worthOf))
  return boxes.reduce((best, box) => (worth(box) > worth(best) ? box : best))
}

function bestBoxOn(polygon: Polygon, worthOf: Worth): Box {
  const [left, top, right, bottom] = boundsOf(polygon)
  const step = Math.max(1, Math.ceil(Math.max(right - left, bottom - top) / CELLS))
  const lines: Span[][] = []
  for (let y = top; y <= bottom; y += step) lines.push(spansAt(polygon, y))

  const columns = Math.floor((right - left) / step)
  const free = new Array<number>(columns + 1).fill(0) // for each column, how many rows above the current one are land
  let best: Box = [...nearestShore(polygon, (left + right) / 2, (top + bottom) / 2), 0, 0]
  for (let row = 0; row + 1 < lines.length; row++) {
    for (let column = 0; column < columns; column++) {
      const x = left + column * step
      const isLand = covers(lines[row]!, x, x + step) && covers(lines[row + 1]!, x, x + step)
      free[column] = isLand ? free[column]! + 1 : 0
    }
    const open: { height: number; start: number }[] = [] // by increasing height, each with its leftmost column
    for (let column = 0; column <= columns; column++) {
      let start = column
      while (open.length && open.at(-1)!.height >= free[column]!) {
        const { height, start: first } = open.pop()!
        const [width, depth] = [(column - first) * step, height * step]
        if (worthOf(width, depth) > worthOf(best[2], best[3])) {
          best = [left + first * step, top + (row + 1) * step - depth, width, depth]
        }
        start = first
      }
      open.push({ height: free[column]!, start })
    }
  }
  return best
}

function nearestShore([shore]: Polygon, x: number, y: number): Point {
  const distance = (point: Point) => Math.hypot(point[0] - x, point[1] - y)
  return shore!.reduce((nearest, point) => (distance(point) < distance(nearest) ? point : nearest))
}

/** Returns a box of the given size in the middle of another. */
export function centred([x, y, w, h]: Box, [width, height]: BoxSize): Box {
  const [newWidth, newHeight] = [width ?? w, height ?? h]
  return [x + Math.floor((w - newWidth) / 2), y + Math.floor((h - newHeight) / 2), newWidth, newHeight]
}

/** A side that is null is as long as the land allows. */
export type BoxSize = [width: number | null, height: number | null]

/** Returns the upper part of a box, as far down as it lies on land. */
export function upperPart([x, y, width, height]: Box, polygons: Polygon[]): Box {
  const isLand = (line: number) => polygons.some(polygon => covers(spansAt(polygon, line), x, x + width))
  let part = 0
  while (part < height && isLand(y + part)) part++
  return [x, y, width, part]
}

export function boundsOf(polygon: Polygon): [left: number, top: number, right: number, bottom: number] {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const [x, y] of polygon[0]!) {
    ;[left, top] = [Math.min(left, x), Math.min(top, y)]
    ;[right, bottom] = [Math.max(right, x), Math.max(bottom, y)]
  }
  return [left, top, right, bottom]
}

type Span = [from: number, to: number]

const covers = (spans: Span[], from: number, to: number) => spans.some(([a, b]) => a <= from && to <= b)

/** Returns where a horizontal line just below `y` crosses land. */
function spansAt(polygon: Polygon, y: number): Span[] {
  const line = y + 0.01
  const crossings: number[] = []
  for (const ring of polygon) {
    for (const [i, [x1, y1]] of ring.entries()) {
      const [x2, y2] = ring[(i + 1) % ring.length]!
      if (y1 > line !== y2 > line) crossings.push(x1 + ((line - y1) / (y2 - y1)) * (x2 - x1))
    }
  }
  crossings.sort((a, b) => a - b)
  return crossings.flatMap((x, i): Span[] => (i % 2 ? [] : [[x, crossings[i + 1]!]]))
}
