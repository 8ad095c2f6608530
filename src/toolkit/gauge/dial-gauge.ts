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

/** The face of a dial. Places on it are pixels of its first picture. */
export interface DialBackground {
  /** The smaller first. */
  images?: PictureSize[]
  /** Where the needle points at the least value, in degrees anticlockwise from the right. */
  startAngle: number
  /** How many degrees it turns from there, clockwise. */
  angleExtent: number
  /** The length of the needle, as a share of the dial's radius. */
  indicatorLength: number
  /** What the needle turns about; by itself the middle. */
  anchorX?: number
  anchorY?: number
  /** The place of the value; by itself the whole face. */
  metricLabelBounds?: { x: number; y: number; width: number; height: number }
}

/** The needle, which points up in its pictures. */
export interface DialIndicator {
  images?: PictureSize[]
  /** What it turns about, in pixels of its first picture; by itself the middle of its lower end. */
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
  /** What the needle turns about. Undefined until there is a value. */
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

  /** The needle comes from the least value. */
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
