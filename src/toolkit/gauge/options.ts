import type { ValueConverter } from '#axis'
import { KroJSONUtils, KroObj } from '#toolkit'

/** How a gauge looks and behaves. Colours are CSS colours, styles inline CSS, lengths pixels. */
export interface GaugeOptions {
  /** Counts where no threshold has a colour. */
  color: string
  borderColor: string | null
  /** "none" leaves out the gloss. */
  visualEffects: string
  /** What stands there without a value; by itself a text in the user's language. */
  emptyText: string | null
  /** "on" shows the value as a text. */
  labelDisplay: string
  labelStyle: string
  labelFormat: {
    /** The name of a scale of `KroLinearScaleAxisValueFormatter`; any other text lets it choose. */
    scaling?: string | null
    converter?: Partial<ValueConverter> | null
  }
  /** "none", the name of a transition, or "auto" for the gauge's own animation. */
  animationOnDisplay: string
  animationOnDataChange: string
  /** In milliseconds. */
  animationDuration: number
  /** Nothing but false lets the user change the value, not even the text "false". */
  readOnly: boolean
  __layout: {
    /** Stays free on all sides. */
    outerGap: number
    /** Lies between a label and what it belongs to. */
    labelGap: number
  }
}

/** What a caller gives: any part of the options. */
export type GaugeUserOptions<Options extends GaugeOptions = GaugeOptions> = {
  [Key in keyof Options]?: (Options[Key] extends object ? Partial<Options[Key]> : Options[Key]) | null
}

/** What a gauge shows. */
export interface GaugeData {
  value?: number | null
  minValue?: number
  maxValue?: number
  /** In any order: the nearest that reaches up to the value counts. */
  thresholds?: GaugeThreshold[] | null
  tooltip?: string | null
  /** Turns the triangle or the arrow of a lamp: so many degrees, in steps of 90. */
  rotation?: number | string | null
}

/** Holds for values up to its maximum; the last one for all beyond, too. */
export interface GaugeThreshold {
  maxValue?: number
  color?: string
  borderColor?: string
}

const VERSION_1: GaugeOptions = {
  color: '#313842',
  borderColor: null,
  visualEffects: 'auto',
  emptyText: null,
  labelDisplay: 'off',
  labelStyle: 'font-size: 13px; color: #333333;',
  labelFormat: { scaling: 'none' },
  animationOnDataChange: 'none',
  animationOnDisplay: 'none',
  animationDuration: 1000,
  readOnly: true,
  __layout: { outerGap: 1, labelGap: 3 },
}

export const KroGaugeDefaults = {
  VERSION_1,

  /** What all gauges have in common, as a new record. */
  getDefaults: (_userOptions?: unknown): GaugeOptions => KroJSONUtils.clone(VERSION_1),
}
KroObj.createSubclass(KroGaugeDefaults, KroObj, 'KroGaugeDefaults')

/** Puts the caller's options over the defaults of a kind of gauge, and these over the common ones. */
export function gaugeDefaults<Options extends GaugeOptions>(ownDefaults: Partial<Options>) {
  const defaults = KroJSONUtils.merge(ownDefaults, VERSION_1)
  return {
    VERSION_1: ownDefaults,
    calcOptions: (userOptions?: GaugeUserOptions<Options> | null): Options =>
      KroJSONUtils.merge(userOptions, defaults) as unknown as Options,
  }
}
