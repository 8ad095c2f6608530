import type { Polygon, Ring } from './geometry.ts'

/**
 * Returns an outline as SVG path data, with relative steps in whole units. Each ring returns to its start before it
 * closes, so that all readers continue with the next ring from the same point.
 */
export function pathData(polygons: Polygon[]): string {
  let [x, y] = [0, 0]
  let path = ''
  for (const ring of polygons.flat()) {
    let command = ''
    for (const [index, [toX, toY]] of visible(ring).entries()) {
      const [dx, dy] = [toX - x, toY - y]
      ;[x, y] = [toX, toY]
      if (index > 0 && dx === 0 && dy === 0) continue
      const next = index === 0 ? 'm' : dy === 0 ? 'h' : dx === 0 ? 'v' : 'l'
      path += next === 'l' && command === 'l' ? ' ' : next
      path += next === 'h' ? dx : next === 'v' ? dy : `${dx} ${dy}`
      command = next
    }
    path += 'Z'
  }
  return path
}

/** Widens a ring to one unit if rounding has flattened it to a line. */
function visible(ring: Ring): Ring {
  const [x, y] = ring[0]!
  const isFlat = ring.every(point => point[0] === x) || ring.every(point => point[1] === y)
  return isFlat ? [ring[0]!, [x, y + 1], [x + 1, y + 1], ring[0]!] : ring
}
