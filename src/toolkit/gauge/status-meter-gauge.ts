import type { KroAxisInfo } from '#axis'
import {
  type ComponentCallback,
  type KroContainer,
  type KroContext,
  type KroFill,
  KroLinearGradientFill,
  KroObj,
  type KroPlayable,
} from '#toolkit'
import { type AnimatedShape, moveShapes, swing } from './animated-shapes.ts'
import { type GaugeArgs, KroGauge } from './gauge.ts'
import { type GaugeUserOptions, gaugeDefaults } from './options.ts'
import { KroStatusMeterGaugeRenderer } from './status-meter-renderer.ts'

export const KroStatusMeterGaugeDefaults = gaugeDefaults({ color: '#313842' })
KroObj.createSubclass(KroStatusMeterGaugeDefaults, KroObj, 'KroStatusMeterGaugeDefaults')

/** A bar from zero to the value, or from the end of the range that is closest to zero. */
export class KroStatusMeterGauge extends KroGauge {
  /** Converts between values and positions. Undefined until there is a value, and while the range is empty. */
  declare __axisInfo: KroAxisInfo | undefined
  /** Reused by each drawing, together with its definition on the page. */
  declare _gloss: KroFill

  static newInstance(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: GaugeUserOptions | null,
  ): KroStatusMeterGauge {
    return new KroStatusMeterGauge(context, callback, callbackObj, options)
  }

  constructor(...args: GaugeArgs) {
    super()
    if (new.target === KroStatusMeterGauge) this.Init(...(args as Required<GaugeArgs>))
  }

  override Init(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: GaugeUserOptions | null,
  ): void {
    super.Init(context, callback, callbackObj, options)
    const whites = ['#FFFFFF', '#FFFFFF', '#FFFFFF']
    this._gloss = new KroLinearGradientFill(270, whites, [0.5, 0.3125, 0], [0, 0.3, 1])
  }

  override setOptions(options?: GaugeUserOptions | null): void {
    super.setOptions(KroStatusMeterGaugeDefaults.calcOptions(options))
  }

  override Render(container: KroContainer, width: number, height: number): void {
    KroStatusMeterGaugeRenderer.render(this, container, width, height)
  }

  /** The bar grows from its baseline. */
  override CreateAnimationOnDisplay(
    shapes: AnimatedShape[],
    _type: string,
    duration: number,
  ): KroPlayable | undefined {
    const moves = shapes.map(shape => {
      const [baseline, , ...sides] = shape.getAnimationParams()
      return { shape, from: [baseline!, baseline!, ...sides] }
    })
    return moveShapes(this._context, moves, duration, swing)
  }

  override GetValueAt(x: number, _y: number): number | null {
    return this.__axisInfo?.getBoundedValueAt(x) ?? null
  }

  override isDraggedSideways(): boolean {
    return true
  }
}
KroObj.createSubclass(KroStatusMeterGauge, KroGauge, 'KroStatusMeterGauge')
