import { type KroContext, KroObj, KroRect } from '#toolkit'
import type { AnimatedShape } from './animated-shapes.ts'

type Ends = [baselineCoord: number, endCoord: number, y1: number, y2: number]

/** A bar that grows from its baseline to either side. It is hidden if it has no length. */
export class KroStatusMeterGaugeIndicator extends KroRect implements AnimatedShape {
  /** The corner radius as a fraction of the height. Below the minimum, in pixels, the corners are not rounded. */
  static readonly _CORNER_RADIUS_SIZE = 0.25
  static readonly _MIN_CORNER_RADIUS = 2.5

  declare _ends: Ends

  constructor(context?: KroContext, ...ends: Ends | []) {
    super()
    if (new.target === KroStatusMeterGaugeIndicator) this.Init(context!, ...ends)
  }

  override Init(context: KroContext, ...ends: any[]): void {
    super.Init(context)
    this.setCoords(...(ends as Ends))
  }

  setCoords(baselineCoord: number, endCoord: number, y1: number, y2: number): void {
    this._ends = [baselineCoord, endCoord, y1, y2]
    const height = y2 - y1
    this.setRect(Math.min(baselineCoord, endCoord), y1, Math.abs(endCoord - baselineCoord), height)
    const radius = height * KroStatusMeterGaugeIndicator._CORNER_RADIUS_SIZE
    if (radius >= KroStatusMeterGaugeIndicator._MIN_CORNER_RADIUS) this.setCornerRadius(radius, radius)
    this.setVisible(endCoord !== baselineCoord)
  }

  getAnimationParams(): number[] {
    return this._ends
  }

  setAnimationParams(params: number[]): void {
    this.setCoords(...(params as Ends))
  }
}
KroObj.createSubclass(KroStatusMeterGaugeIndicator, KroRect, 'KroStatusMeterGaugeIndicator')
