import { type ArcClosure, KroMath, KroPolygonUtils, KroTextSizes } from '#toolkit'
import { sharpBox, sharpShift } from './sharpness.ts'

/** Adds each dash to the path as a separate line, unless the surface already draws dashed lines. */
export function drawDashedLine(
  surface: CanvasRenderingContext2D,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  pattern: string,
): void {
  const dashes = surface.getLineDash().length ? [] : readDashes(pattern)
  const length = Math.hypot(x2 - x1, y2 - y1)
  surface.moveTo(x1, y1)
  // Dashes without a length, or too many to be told apart, make a solid line.
  if (!(length / dashes.reduce((sum, dash) => sum + dash, 0) < 10_000)) {
    surface.lineTo(x2, y2)
    return
  }
  for (let i = 0, end = 0; length - end >= 0.1; i++) {
    end = Math.min(end + dashes[i % dashes.length]!, length)
    const [x, y] = [x1 + ((x2 - x1) * end) / length, y1 + ((y2 - y1) * end) / length]
    if (i % 2) surface.moveTo(x, y)
    else surface.lineTo(x, y)
  }
}

/** The angles are in degrees, anticlockwise. Closing the path is up to the caller. */
export function drawArc(
  path: CanvasPath,
  cx: number,
  cy: number,
  rx: number,
  ry: number,
  angleStart: number,
  angleExtent: number,
  closure: ArcClosure,
): void {
  if (!(rx >= 0 && ry >= 0)) return
  const [start, end] = [-angleStart, -angleStart - angleExtent].map(KroMath.degreesToRads)
  path.ellipse(cx, cy, rx, ry, 0, start!, end!, angleExtent > 0)
  if (closure === 'PIE') path.lineTo(cx, cy)
}

/** With one radius, draws a circle. With a negative one, draws nothing. */
export function drawEllipse(path: CanvasPath, cx: number, cy: number, rx: number, ry?: number): void {
  const height = ry || rx
  if (rx >= 0 && height >= 0) path.ellipse(cx, cy, rx, height, 0, 0, 2 * Math.PI)
}

/** Continues from the current point of the path. */
export function continueLine(
  surface: CanvasRenderingContext2D,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  pattern?: string,
): void {
  if (pattern) {
    drawDashedLine(surface, x1, y1, x2, y2, pattern)
    return
  }
  const [dx, dy] = sharpShift(surface, x1, y1, x2, y2)
  surface.lineTo(x2 + dx, y2 + dy)
}

export function drawLine(
  surface: CanvasRenderingContext2D,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  pattern?: string,
  isHinted?: boolean,
): void {
  if (pattern) {
    drawDashedLine(surface, x1, y1, x2, y2, pattern)
    return
  }
  const [dx, dy] = sharpShift(surface, x1, y1, x2, y2, isHinted)
  surface.moveTo(x1 + dx, y1 + dy)
  surface.lineTo(x2 + dx, y2 + dy)
}

export function drawPolygon(path: CanvasPath, points: readonly number[]): void {
  joinPoints(path, points)
  path.closePath()
}

/** Draws each segment as a line of its own, so that it is sharp and begins with a dash. */
export function drawPolyline(
  surface: CanvasRenderingContext2D,
  points: readonly number[],
  pattern?: string,
): void {
  const known = KroPolygonUtils.withoutGaps(points)
  for (let i = 0; i + 3 < known.length; i += 2) {
    drawLine(surface, known[i]!, known[i + 1]!, known[i + 2]!, known[i + 3]!, pattern)
  }
}

/** With square corners, the rectangle is filled at once and its outline is sharp. A single radius counts for both. */
export function drawRect(
  surface: CanvasRenderingContext2D,
  x: number,
  y: number,
  w: number,
  h: number,
  rx?: number,
  ry?: number,
): void {
  if (rx || ry) {
    drawRoundRect(surface, x, y, w, h, rx || ry, ry || rx)
    return
  }
  surface.fillRect(x, y, w, h)
  const [left, top, width, height] = sharpBox(surface, x, y, w, h)
  surface.rect(left, top, width, height)
}

/** Limits the radii to half the sides. Without a radius, the corners are square. */
export function drawRoundRect(
  path: CanvasPath,
  x: number,
  y: number,
  w: number,
  h: number,
  rx = 0,
  ry = rx,
): void {
  if (rx > 0 && ry > 0) path.roundRect(x, y, w, h, { x: Math.min(rx, w / 2), y: Math.min(ry, h / 2) })
  else path.rect(x, y, w, h)
}

/** Paints at once. The angle is in degrees, clockwise. The surface stays rotated. */
export function drawText(
  surface: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  angle: number,
  rotateX: number,
  rotateY: number,
  family?: string,
  size?: string | number,
  style?: string,
  weight?: string,
  baseline?: string,
  anchor?: string,
): void {
  surface.font = KroTextSizes.cssFont({
    'font-family': family || undefined,
    'font-size': size || undefined,
    'font-style': style || undefined,
    'font-weight': weight || undefined,
  })
  surface.textBaseline = (baseline || 'alphabetic') as CanvasTextBaseline
  // On right-to-left pages, too, a text starts at its left edge.
  if (anchor) surface.textAlign = anchor === 'start' ? 'left' : (anchor as CanvasTextAlign)
  if (angle) turnAbout(surface, angle, rotateX, rotateY)
  surface.fillText(text, x || 0, y || 0)
}

export function joinPoints(path: CanvasPath, points: readonly number[]): void {
  const known = KroPolygonUtils.withoutGaps(points)
  if (known.length) path.moveTo(known[0]!, known[1]!)
  for (let i = 2; i + 1 < known.length; i += 2) path.lineTo(known[i]!, known[i + 1]!)
}

export function turnAbout(surface: CanvasRenderingContext2D, degrees: number, x: number, y: number): void {
  surface.translate(x, y)
  surface.rotate(KroMath.degreesToRads(degrees))
  surface.translate(-x, -y)
}

/** An invalid pattern gives a solid line. */
export function readDashes(pattern = ''): number[] {
  const dashes = pattern.split(',').map(Number.parseFloat)
  return dashes.every(length => length >= 0) ? dashes : []
}
