import type { KroRectangle } from '../../draw/values.ts'
import { KroMarker } from './marker.ts'

const CORNER_RADIUS = 6

/** Returns the path data of a built-in shape that needs no definition. */
export function markerOutline(type: number, { x, y, w, h }: KroRectangle): string {
  const [right, bottom, middleX, middleY] = [x + w, y + h, x + w / 2, y + h / 2]
  switch (type) {
    case KroMarker.SQUARE:
      return polygon(x, y, right, y, right, bottom, x, bottom)
    case KroMarker.ROUNDED_RECTANGLE:
      return roundedRectangle(x, y, w, h, Math.min(CORNER_RADIUS, w / 4, h / 4))
    case KroMarker.CIRCLE:
      return ellipse(middleX, middleY, w / 2, h / 2)
    case KroMarker.TRIANGLE_UP:
      return polygon(x, bottom, right, bottom, middleX, y)
    case KroMarker.TRIANGLE_DOWN:
      return polygon(x, y, right, y, middleX, bottom)
    case KroMarker.DIAMOND:
      return polygon(middleX, y, right, middleY, middleX, bottom, x, middleY)
    case KroMarker.PLUS: {
      const [a, b, c, d] = [x + w / 3, x + (2 * w) / 3, y + h / 3, y + (2 * h) / 3]
      return polygon(a, y, b, y, b, c, right, c, right, d, b, d, b, bottom, a, bottom, a, d, x, d, x, c, a, c)
    }
  }
  return ''
}

/** How far an underlay extends beyond its marker, as a factor of half the marker's size. */
const UNDERLAY_PADS = {
  others: { square: 0.5, circle: 0.7, triangle: 1.3, base: 0.4, tip: 1.6, diamond: 1.1 },
  human: { square: 0.15, circle: 0.2, triangle: 0.5, base: 0.2, tip: 0.65, diamond: 0.4 },
}

/** Returns the path data of an underlay for a marker with these bounds. */
export function underlayOutline(type: number, { x, y, w, h }: KroRectangle, isHuman: boolean): string {
  const r = Math.max(w, h) / 2
  const pads = UNDERLAY_PADS[isHuman ? 'human' : 'others']
  const [square, triangle, base] = [pads.square * r, pads.triangle * r, pads.base * r]
  const [tip, diamond] = [pads.tip * r, pads.diamond * r]
  const [right, bottom] = [x + 2 * r, y + 2 * r]
  switch (type) {
    case KroMarker.SQUARE: {
      const [left, top, end, foot] = [x - square, y - square, right + square, bottom + square]
      return polygon(left, top, end, top, end, foot, left, foot)
    }
    case KroMarker.CIRCLE: {
      const radius = r + pads.circle * r
      return ellipse(x + w / 2, y + h / 2, radius, radius)
    }
    case KroMarker.TRIANGLE_UP:
      return polygon(x - triangle, bottom + base, x + r, y - tip, right + triangle, bottom + base)
    case KroMarker.TRIANGLE_DOWN:
      return polygon(x - triangle, y - base, right + triangle, y - base, x + r, bottom + tip)
    case KroMarker.DIAMOND:
      return polygon(x - diamond, y + r, x + r, y - diamond, right + diamond, y + r, x + r, bottom + diamond)
  }
  return ''
}

function polygon(...points: number[]): string {
  return `M${points.join(' ')}Z`
}

function ellipse(cx: number, cy: number, rx: number, ry: number): string {
  const half = (end: number) => `A${rx} ${ry} 0 0 1 ${end} ${cy}`
  return `M${cx - rx} ${cy}${half(cx + rx)}${half(cx - rx)}Z`
}

function roundedRectangle(x: number, y: number, w: number, h: number, r: number): string {
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx} ${dy}`
  return (
    `M${x + r} ${y}h${w - 2 * r}${corner(r, r)}v${h - 2 * r}${corner(-r, r)}` +
    `h${2 * r - w}${corner(-r, -r)}v${2 * r - h}${corner(r, -r)}Z`
  )
}
