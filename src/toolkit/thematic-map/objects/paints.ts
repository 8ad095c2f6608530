import { KroMatrix, KroPatternFill, type KroSolidStroke } from '#toolkit'

// Paints for shapes that are scaled. Shapes that share a paint share what is made of it.

const strokes = new WeakMap<KroSolidStroke, { zoom: number; stroke: KroSolidStroke }>()

/** A stroke that has its own width on the screen at this zoom. */
export function strokeAt(stroke: KroSolidStroke, zoom: number): KroSolidStroke {
  const known = strokes.get(stroke)
  if (known?.zoom === zoom) return known.stroke
  const copy = stroke.clone()
  copy.setWidth(stroke.getWidth() / zoom)
  strokes.set(stroke, { zoom, stroke: copy })
  return copy
}

const patterns = new WeakMap<KroPatternFill, KroPatternFill>()

/** A pattern that has its own size on the screen at the first zoom that it is asked for. */
export function patternAt(pattern: KroPatternFill, zoom: number): KroPatternFill {
  const known = patterns.get(pattern)
  if (known) return known
  const copy = new KroPatternFill()
  pattern.mergeProps(copy)
  copy.setMatrix(new KroMatrix(undefined, 1 / zoom, 0, 0, 1 / zoom))
  patterns.set(pattern, copy)
  return copy
}
