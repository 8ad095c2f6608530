import { KroColorUtils } from './color.ts'
import type { KroPatternFill } from './fills.ts'

/** A colour and its alpha, which are written separately. */
interface Color {
  color: string
  alpha: number
}

/** The square that a pattern repeats. */
export interface PatternTile {
  size: number
  background: Color
  /** Also has a stroke of width 1 in its colour. The line ends are square. */
  figure: (Color & { d: string; isFilled: boolean }) | undefined
}

const SMALL_SIZE = 8
const LARGE_SIZE = 16

export function tileOf(fill: KroPatternFill): PatternTile {
  const code = fill.getPattern()
  const size = code.startsWith('s') ? SMALL_SIZE : LARGE_SIZE
  const figure = FIGURES.get(code.slice(1))
  return {
    size,
    background: colorOf(fill.getBackgroundColor()),
    figure: figure && {
      ...colorOf(fill.getColor()),
      d: figure(size, size / 2),
      isFilled: code.endsWith('Ch'),
    },
  }
}

/** The figures by pattern code, without the size. The square line ends let lines continue in the next tile. */
const FIGURES = new Map<string, (size: number, half: number) => string>([
  ['DUL', (s, h) => `M${h},0L${s},${h}M0,${h}L${h},${s}`],
  ['DUR', (s, h) => `M0,${h}L${h},0M${h},${s}L${s},${h}`],
  ['C', s => `M0,0L${s},${s}M${s},0L0,${s}`],
  ['Ch', (s, h) => `M${h},0L${s},0L${s},${h}L${h},${h}ZM0,${h}L${h},${h}L${h},${s}L0,${s}Z`],
  ['TCh', s => `M0,${s}L${s},0L${s},${s}Z`],
  ['DCh', (s, h) => `M0,${h}L${h},0L${s},${h}L${h},${s}Z`],
])

function colorOf(text: string): Color {
  return { color: KroColorUtils.getRGB(text), alpha: KroColorUtils.getAlpha(text) }
}
