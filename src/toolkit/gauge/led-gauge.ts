import { type ComponentCallback, type KroContainer, type KroContext, KroObj } from '#toolkit'
import { type GaugeArgs, KroGauge } from './gauge.ts'
import { KroLedGaugeRenderer } from './led-renderer.ts'
import { type GaugeOptions, type GaugeUserOptions, gaugeDefaults } from './options.ts'

export interface LedGaugeOptions extends GaugeOptions {
  /** "circle", "rectangle", "diamond", "triangle" or "arrow"; any other text is a circle. */
  type: string
}

export const KroLedGaugeDefaults = gaugeDefaults<LedGaugeOptions>({ type: 'circle' })
KroObj.createSubclass(KroLedGaugeDefaults, KroObj, 'KroLedGaugeDefaults')

/** A lamp whose colour shows in which range the value is. */
export class KroLedGauge extends KroGauge {
  declare Options: LedGaugeOptions

  static newInstance(
    context: KroContext,
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: GaugeUserOptions<LedGaugeOptions> | null,
  ): KroLedGauge {
    return new KroLedGauge(context, callback, callbackObj, options)
  }

  constructor(...args: GaugeArgs<LedGaugeOptions>) {
    super()
    if (new.target === KroLedGauge) this.Init(...(args as Required<GaugeArgs<LedGaugeOptions>>))
  }

  /** A lamp has no animation of its own, and nothing to drag. */
  override setOptions(userOptions?: GaugeUserOptions<LedGaugeOptions> | null): void {
    const options = KroLedGaugeDefaults.calcOptions(userOptions)
    if (options.animationOnDisplay === 'auto') options.animationOnDisplay = 'zoom'
    if (options.animationOnDataChange === 'auto') options.animationOnDataChange = 'alphaFade'
    options.readOnly = true
    super.setOptions(options)
  }

  override Render(container: KroContainer, width: number, height: number): void {
    KroLedGaugeRenderer.render(this, container, width, height)
  }
}
KroObj.createSubclass(KroLedGauge, KroGauge, 'KroLedGauge')
