/** Returns how far to move a horizontal or vertical line so that its stroke covers whole pixels. */
export function sharpShift(
  surface: CanvasRenderingContext2D,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  isHinted?: boolean,
): [dx: number, dy: number] {
  const sharpen = sharpenerFor(surface, isHinted)
  return [x1 === x2 ? sharpen(x1, 'x') - x1 : 0, y1 === y2 ? sharpen(y1, 'y') - y1 : 0]
}

/** Moves the edges of a box in the same way. */
export function sharpBox(
  surface: CanvasRenderingContext2D,
  x: number,
  y: number,
  w: number,
  h: number,
  isHinted?: boolean,
): [x: number, y: number, w: number, h: number] {
  const sharpen = sharpenerFor(surface, isHinted)
  const [left, top] = [sharpen(x, 'x'), sharpen(y, 'y')]
  return [left, top, sharpen(x + w, 'x') - left, sharpen(y + h, 'y') - top]
}

/**
 * With pixel hinting, all positions are aligned to pixels. Without it, whole pixels are shifted by the half pixel that
 * a line of odd width needs, and others stay.
 */
function sharpenerFor(surface: CanvasRenderingContext2D, isHinted = false) {
  const width = surface.lineWidth
  const { a, d, e, f } = surface.getTransform()
  return (position: number, axis: 'x' | 'y'): number => {
    const [scale, shift] = axis === 'x' ? [a, e] : [d, f]
    if (!scale) return position
    const pixel = position * scale + shift
    if (!isHinted) {
      return (width * scale) % 2 === 1 && Number.isInteger(pixel) ? position + 0.5 / scale : position
    }
    const isOdd = Math.round(width * scale) % 2 === 1
    return ((isOdd ? Math.floor(pixel) + 0.5 : Math.round(pixel)) - shift) / scale
  }
}
