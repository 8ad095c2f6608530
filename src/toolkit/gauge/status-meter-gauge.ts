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

/** A bar from zero, or from the end of the range next to it, to the value. */
export class KroStatusMeterGauge extends KroGauge {
  /** Tells where each value stands. Undefined until there is one, and while the range has no length. */
  declare __axisInfo: KroAxisInfo | undefined
  /** Each drawing takes over the one of the last, and with it what the page has of it. */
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
