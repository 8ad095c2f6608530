import { type KroDisplayable, KroMatrix, type KroRectangle } from '#toolkit'

/** Positions an object that is not scaled with the map. The browser reads short numbers faster, so they are rounded. */
export function standAt(obj: KroDisplayable, x: number, y: number): void {
  obj.setMatrix(new KroMatrix(undefined, 1, 0, 0, 1, Math.round(x * 100) / 100, Math.round(y * 100) / 100))
}

/** Hides an object at a point of the base map while it is out of view. It extends `reach` pixels from that point. */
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
