import type { ArcClosure } from '../display/platform-types.ts'
import { KroMath } from './math.ts'

/** Returns the path data of an arc. Angles are in degrees, anticlockwise. */
export function arcOutline(
  [cx, cy]: readonly [number, number],
  [rx, ry]: readonly [number, number],
  angleStart: number,
  angleExtent: number,
  closure: ArcClosure,
): string {
  if (rx < 0 || ry < 0) return ''
  const start = KroMath.degreesToRads(angleStart)
  // An arc cannot end where it starts.
  const end = start + KroMath.degreesToRads(angleExtent === -360 ? -359.99 : angleExtent)
  const [x1, y1, x2, y2] = [start, end].flatMap(angle => [
    cx + rx * Math.cos(angle),
    cy - ry * Math.sin(angle),
  ])
  const flags = `${Math.abs(angleExtent) > 180 ? 1 : 0},${angleExtent > 0 ? 0 : 1}`
  const arc = `M ${x1} ${y1} A ${rx},${ry} 0 ${flags} ${x2},${y2}`
  if (closure === 'CHORD') return `${arc} z`
  return closure === 'PIE' ? `${arc} L ${cx},${cy} z` : arc
}
