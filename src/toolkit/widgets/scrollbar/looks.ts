import type { KroFill } from '../../draw/fills.ts'
import { KroLinearGradientFill } from '../../draw/fills.ts'
import type { KroStroke } from '../../draw/strokes.ts'
import { KroSolidStroke } from '../../draw/strokes.ts'

/** How a part of a scrollbar looks in one of its states. */
export interface Look {
  fill: KroFill
  stroke: KroStroke
}

export function gradientLook(border: string, colors: [string, string], angle: number): Look {
  return { fill: new KroLinearGradientFill(angle, colors), stroke: new KroSolidStroke(border) }
}

export function wear(
  shape: { setFill(fill: KroFill): void; setStroke(stroke: KroStroke): void },
  look: Look,
): void {
  shape.setFill(look.fill)
  shape.setStroke(look.stroke)
}
