import { KroJSONUtils, KroObj } from '#toolkit'

/** An axis at the top or the bottom is horizontal, any other vertical. */
export type AxisPosition = 'top' | 'bottom' | 'left' | 'right'

/** Formats values of the data as texts. A converter that lacks one of the methods is ignored. */
export interface ValueConverter {
  getAsString(value: unknown): string
  getAsObject(text: string): unknown
}

export interface AxisLineOptions {
  lineColor: string
  lineWidth: number
  /** Null leaves the choice to the kind of axis: a numeric one has major grid lines, the others have none. */
  rendered: boolean | null
}

export interface TickLabelOptions {
  style: string
  rendered: boolean
  /**
   * The name of a scale of `KroLinearScaleAxisValueFormatter`. With any other text, the formatter chooses the scale.
   */
  scaling?: string | null
  autoPrecision?: 'on' | 'off' | null
  converter?: Partial<ValueConverter> | null
}

/** The options that determine the coordinates of values. Gauges pass no others. */
export interface AxisScaleOptions {
  position: AxisPosition | null
  /** Fixed ends and steps of a numeric axis; null lets the axis choose. */
  minValue?: number | null
  maxValue?: number | null
  majorIncrement?: number | null
  minorIncrement?: number | null
  /** With "on" a numeric axis always includes zero. */
  scaledFromBaseline?: 'on' | 'off'
  /** The room before the first and after the last group, in groups; on a time axis in pixels. */
  startGroupOffset?: number
  endGroupOffset?: number
}

/** Colours are CSS colours, styles inline CSS, lengths pixels. */
export interface AxisOptions extends AxisScaleOptions {
  timeRangeMode: string
  titleStyle: string
  tickLabel: TickLabelOptions
  majorTick: AxisLineOptions
  minorTick: AxisLineOptions
  axisLine: AxisLineOptions
  layout: {
    /** Scales the gap of the title. */
    gapRatio: number
    titleGap: number
    /** The smallest gap between two labels. */
    verticalAxisGap: number
    horizontalAxisGap: number
  }
}

/** The options that a caller passes, all of which are optional. */
export type AxisUserOptions = {
  [Key in keyof AxisOptions]?: AxisOptions[Key] extends string | number | boolean | null | undefined
    ? AxisOptions[Key] | null
    : Partial<AxisOptions[Key]> | null
}

export interface AxisData {
  title?: string | null
  /** The smallest and the largest value, in milliseconds on a time axis. If both are missing, the axis shows groups. */
  minDataValue?: number | null
  maxDataValue?: number | null
  /**
   * The number of major steps of a numeric axis, and of minor steps in each of them, if it has to match another axis.
   */
  tickCounts?: { major: number; minor: number }
  groups?: AxisGroup[] | null
  /** Anything but "disabled" makes a time axis. */
  timeAxisType?: string | null
  /** The unit in which the times differ, a constant of `KroTimeAxisInfo`. By default, it is derived from their span. */
  timeUnit?: number
}

/** A record without a name shows its id. */
export type AxisGroup = string | number | { name?: string; id?: string | number } | null

const DEFAULTS: AxisOptions = {
  position: null,
  minValue: null,
  maxValue: null,
  majorIncrement: null,
  minorIncrement: null,
  scaledFromBaseline: 'on',
  timeRangeMode: 'explicit',
  titleStyle: 'font-size: 11px; color: #737373;',
  tickLabel: { style: 'font-size: 11px; color: #333333;', rendered: true },
  majorTick: { lineColor: 'rgba(138,141,172,0.4)', lineWidth: 1, rendered: null },
  minorTick: { lineColor: 'rgba(138,141,172,0.20)', lineWidth: 1, rendered: false },
  axisLine: { lineColor: '#8A8DAC', lineWidth: 1, rendered: true },
  startGroupOffset: 0,
  endGroupOffset: 0,
  layout: { gapRatio: 1, titleGap: 9, verticalAxisGap: 2, horizontalAxisGap: 2 },
}

export const KroAxisDefaults = {
  VERSION_1: DEFAULTS,

  /** Returns a new record with the caller's options merged over the defaults. */
  calcOptions: (userOptions?: AxisUserOptions | null): AxisOptions =>
    KroJSONUtils.merge(userOptions, DEFAULTS) as AxisOptions,

  getGapSize: (options: Pick<AxisOptions, 'layout'>, size: number): number =>
    Math.ceil(size * options.layout.gapRatio),
}
KroObj.createSubclass(KroAxisDefaults, KroObj, 'KroAxisDefaults')

export function isHorizontal({ position }: Pick<AxisScaleOptions, 'position'>): boolean {
  return position === 'top' || position === 'bottom'
}
