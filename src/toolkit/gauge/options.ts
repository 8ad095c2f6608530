import type { ValueConverter } from '#axis'
import { KroJSONUtils, KroObj } from '#toolkit'

/**
 * The appearance and behaviour of a gauge. Colours are CSS colours, styles are inline CSS, and lengths are in pixels.
 */
export interface GaugeOptions {
  /** Used if no threshold determines the colour. */
  color: string
  borderColor: string | null
  /** "none" leaves out the gloss. */
  visualEffects: string
  /** The text to show without a value. Defaults to one in the user's language. */
  emptyText: string | null
  /** "on" shows the value as a text. */
  labelDisplay: string
  labelStyle: string
  labelFormat: {
    /** The name of a scale of `KroLinearScaleAxisValueFormatter`. With any other text, the formatter chooses one. */
    scaling?: string | null
    converter?: Partial<ValueConverter> | null
  }
  /** "none", the name of a transition, or "auto" for the gauge's own animation. */
  animationOnDisplay: string
  animationOnDataChange: string
  /** In milliseconds. */
  animationDuration: number
  /** The user can change the value only if this is `false`. The text "false" does not count. */
  readOnly: boolean
  __layout: {
    /** The empty margin on all sides. */
    outerGap: number
    /** The gap between a label and the shape that it belongs to. */
    labelGap: number
  }
}

/** Options as a caller gives them: any of them may be missing or null. */
export type GaugeUserOptions<Options extends GaugeOptions = GaugeOptions> = {
  [Key in keyof Options]?: (Options[Key] extends object ? Partial<Options[Key]> : Options[Key]) | null
}

export interface GaugeData {
  value?: number | null
  minValue?: number
  maxValue?: number
  /** In any order. The lowest one that reaches up to the value applies. */
  thresholds?: GaugeThreshold[] | null
  tooltip?: string | null
  /** The direction of a triangle or an arrow, in degrees anticlockwise from the right. Only multiples of 90 count. */
  rotation?: number | string | null
}

/** Applies to values up to its maximum. The last threshold also applies to all values beyond. */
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

  /** Returns a copy of the defaults that all gauges share. */
  getDefaults: (_userOptions?: unknown): GaugeOptions => KroJSONUtils.clone(VERSION_1),
}
KroObj.createSubclass(KroGaugeDefaults, KroObj, 'KroGaugeDefaults')

/** Creates the defaults of a kind of gauge. They override the common ones, and the caller's options override both. */
export function gaugeDefaults<Options extends GaugeOptions>(ownDefaults: Partial<Options>) {
  const defaults = KroJSONUtils.merge(ownDefaults, VERSION_1)
  return {
    VERSION_1: ownDefaults,
    calcOptions: (userOptions?: GaugeUserOptions<Options> | null): Options =>
      KroJSONUtils.merge(userOptions, defaults) as unknown as Options,
  }
}
