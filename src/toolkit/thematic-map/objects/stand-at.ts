import { type KroDisplayable, KroMatrix } from '#toolkit'

/** Places what keeps its size while the map grows. Short numbers are quicker to read for the browser. */
export function standAt(obj: KroDisplayable, x: number, y: number): void {
  obj.setMatrix(new KroMatrix(undefined, 1, 0, 0, 1, Math.round(x * 100) / 100, Math.round(y * 100) / 100))
}
