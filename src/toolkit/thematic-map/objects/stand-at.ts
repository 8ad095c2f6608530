import { type KroDisplayable, KroMatrix, type KroRectangle } from '#toolkit'

/** Places what keeps its size while the map grows. Short numbers are quicker to read for the browser. */
export function standAt(obj: KroDisplayable, x: number, y: number): void {
  obj.setMatrix(new KroMatrix(undefined, 1, 0, 0, 1, Math.round(x * 100) / 100, Math.round(y * 100) / 100))
}

/** Shows what stands at a point of the base map while some of it may be in the view. It reaches so far, in pixels. */
export function showWithin(
  { x, y, w, h }: KroRectangle,
  zoom: number,
  obj: KroDisplayable,
  center: { x: number; y: number },
  reach: number,
): void {
  const isInside = (value: number, start: number, size: number) =>
    value > start - reach / zoom && value < start + size + reach / zoom
  obj.setVisible(isInside(center.x, x, w) && isInside(center.y, y, h))
}
