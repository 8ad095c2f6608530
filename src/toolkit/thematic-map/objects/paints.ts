import { KroMatrix, KroPatternFill, type KroSolidStroke } from '#toolkit'

// Paints for scaled shapes. Shapes that share a paint also share the copy that is made of it.

const strokes = new WeakMap<KroSolidStroke, { zoom: number; stroke: KroSolidStroke }>()

/** Returns a stroke that has its original width on the screen at this zoom. */
export function strokeAt(stroke: KroSolidStroke, zoom: number): KroSolidStroke {
  const known = strokes.get(stroke)
  if (known?.zoom === zoom) return known.stroke
  const copy = stroke.clone()
  copy.setWidth(stroke.getWidth() / zoom)
  strokes.set(stroke, { zoom, stroke: copy })
  return copy
}

const patterns = new WeakMap<KroPatternFill, KroPatternFill>()

/** Returns a pattern that has its original size on the screen at the first zoom that it is requested for. */
export function patternAt(pattern: KroPatternFill, zoom: number): KroPatternFill {
  const known = patterns.get(pattern)
  if (known) return known
  const copy = new KroPatternFill()
  pattern.mergeProps(copy)
  copy.setMatrix(new KroMatrix(undefined, 1 / zoom, 0, 0, 1 / zoom))
  patterns.set(pattern, copy)
  return copy
}
