import {
  type ComponentCallback,
  type KroContainer,
  type KroContext,
  KroObj,
  type KroPlayable,
  type KroPoint,
  type KroRectangle,
  KroStyleUtils,
  type PictureSize,
} from '#toolkit'
import { type AnimatedShape, moveShapes, swing } from './animated-shapes.ts'
import { needleRotation, ratioAt } from './dial-angles.ts'
import { KroDialGaugeRenderer } from './dial-renderer.ts'
import { type GaugeArgs, KroGauge } from './gauge.ts'
import { type GaugeOptions, type GaugeUserOptions, gaugeDefaults } from './options.ts'

export interface DialGaugeOptions extends GaugeOptions {
  background: DialBackground
  indicator: DialIndicator
}

/** The face of a dial. Positions on it are in pixels of its first picture. */
export interface DialBackground {
  /** Sorted from small to large. */
  images?: PictureSize[]
  /** Where the needle points at the minimum value, in degrees anticlockwise from the right. */
  startAngle: number
  /** How far the needle turns from there, in degrees clockwise. */
  angleExtent: number
  /** The length of the needle, as a fraction of the dial's radius. */
  indicatorLength: number
  /** The point that the needle turns around. Defaults to the middle. */
  anchorX?: number
  anchorY?: number
  /** The space for the value. Defaults to the whole face. */
  metricLabelBounds?: { x: number; y: number; width: number; height: number }
}

/** The needle, which points up in its pictures. */
export interface DialIndicator {
  images?: PictureSize[]
  /** The point that it turns around, in pixels of its first picture. Defaults to the middle of its lower end. */
  anchorX?: number
  anchorY?: number
}

export const KroDialGaugeDefaults = gaugeDefaults<DialGaugeOptions>({
  background: { startAngle: 180, angleExtent: 180, indicatorLength: 0.7 },
  indicator: {},
})
KroObj.createSubclass(KroDialGaugeDefaults, KroObj, 'KroDialGaugeDefaults')

/** A needle that turns over the picture of a dial. */
export class KroDialGauge extends KroGauge {
  declare Options: DialGaugeOptions
  /** The point that the needle turns around. Undefined until there is a value. */
  declare __anchorPt: KroPoint | undefined
  declare __face: KroRectangle | undefined

  static newInstance(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: GaugeUserOptions<DialGaugeOptions> | null,
  ): KroDialGauge {
    return new KroDialGauge(context, callback, callbackObj, options)
  }

  constructor(...args: GaugeArgs<DialGaugeOptions>) {
    super()
    if (new.target === KroDialGauge) this.Init(...(args as Required<GaugeArgs<DialGaugeOptions>>))
  }

  override setOptions(options?: GaugeUserOptions<DialGaugeOptions> | null): void {
    super.setOptions(KroDialGaugeDefaults.calcOptions(options))
  }

  override Render(container: KroContainer, width: number, height: number): void {
    KroDialGaugeRenderer.render(this, container, width, height)
  }

  /** Moves the needle from the minimum value. */
  override CreateAnimationOnDisplay(
    shapes: AnimatedShape[],
    _type: string,
    duration: number,
  ): KroPlayable | undefined {
    const from = [needleRotation(this.Options.background, 0, KroStyleUtils.isLocaleR2L())]
    return moveShapes(
      this._context,
      shapes.map(shape => ({ shape, from })),
      duration,
      swing,
    )
  }

  override getTouchedBounds(): KroRectangle {
    return this.__face ?? super.getTouchedBounds()
  }

  override GetValueAt(x: number, y: number): number | null {
    const { minValue, maxValue } = this.__getData()
    const pivot = this.__anchorPt
    if (!pivot || !(minValue! < maxValue!)) return null
    const isR2L = KroStyleUtils.isLocaleR2L()
    const ratio = ratioAt(this.Options.background, x - pivot.x, y - pivot.y, isR2L)
    return minValue! + ratio * (maxValue! - minValue!)
  }
}
KroObj.createSubclass(KroDialGauge, KroGauge, 'KroDialGauge')
