import {
  type KroContext,
  KroCSSStyle,
  KroLine,
  KroObj,
  type KroRectangle,
  KroSolidStroke,
  type KroStroke,
  KroText,
} from '#toolkit'
import { type LabelRoom, LabelRow, type PlacedLabel } from './label-row.ts'
import {
  type AxisData,
  type AxisLineOptions,
  type AxisOptions,
  type AxisScaleOptions,
  isHorizontal,
} from './options.ts'

/** The models that `newInstance` chooses from build on this module. */
type AxisInfoClass = new (data: AxisData, options: AxisScaleOptions, availSpace: KroRectangle) => KroAxisInfo

/**
 * The model of an axis in a given space: it tells where a value stands and which value stands where, and makes the
 * labels and the lines of the ticks. What a kind of axis does not support it answers with null.
 */
export class KroAxisInfo extends KroObj {
  /** The left or top end, and the right or bottom end. */
  declare StartCoord: number
  declare EndCoord: number
  declare Data: AxisData
  /** Labels and lines need all options, places only those of `AxisScaleOptions`. */
  declare Options: AxisOptions

  static newInstance(data: AxisData, options: AxisScaleOptions, availSpace: KroRectangle): KroAxisInfo {
    const isNumber = (value: unknown) => value != null && !Number.isNaN(Number(value))
    let typeName = 'KroDataAxisInfo'
    if (data.timeAxisType && data.timeAxisType !== 'disabled') typeName = 'KroTimeAxisInfo'
    else if (!isNumber(data.minDataValue) && !isNumber(data.maxDataValue)) typeName = 'KroGroupAxisInfo'
    return new (KroObj.owner[typeName] as AxisInfoClass)(data, options, availSpace)
  }

  constructor(data?: AxisData, options?: AxisScaleOptions, availSpace?: KroRectangle) {
    super()
    if (new.target === KroAxisInfo) this.Init(data!, options!, availSpace!)
  }

  Init(data: AxisData, options: AxisScaleOptions, { x, y, w, h }: KroRectangle): void {
    ;[this.StartCoord, this.EndCoord] = isHorizontal(options) ? [x, x + w] : [y, y + h]
    this.Data = data
    this.Options = options as AxisOptions
  }

  getOptions(): AxisOptions {
    return this.Options
  }

  /** The lines of those labels that have room, in the order of the values. */
  getLabels(context: KroContext, room?: LabelRoom): KroText[] {
    return this.layOutLabels(context, room).flatMap(({ lines, coord }) =>
      lines.map(line => this.CreateLabel(context, line, coord)),
    )
  }

  layOutLabels(context: KroContext, room: LabelRoom = { across: Number.POSITIVE_INFINITY }): PlacedLabel[] {
    const { tickLabel, layout } = this.Options
    const horizontal = isHorizontal(this.Options)
    const meter = new KroText(context)
    meter.setCSSStyle(new KroCSSStyle(tickLabel.style))
    const gap = horizontal ? layout.horizontalAxisGap : layout.verticalAxisGap
    return this.PlaceLabels(new LabelRow(meter, horizontal, room, gap))
  }

  /** How the labels make do with the room is up to the kind of axis. */
  PlaceLabels(_row: LabelRow): PlacedLabel[] {
    return []
  }

  /** Null when the axis shows no line. Its ends are for the caller to set. */
  getAxisLine(context: KroContext): KroLine | null {
    const { axisLine } = this.Options
    return axisLine.rendered ? this.CreateGridLine(context, strokeOf(axisLine), 0) : null
  }

  /** In the order of drawing. Their extent across the axis is for the caller to set. */
  getGridLines(_context: KroContext): KroLine[] {
    return []
  }

  /** Null for a coordinate outside the axis. */
  getValueAt(_coord: number): number | null {
    return null
  }

  /** Null for a value outside the axis. */
  getCoordAt(_value: number): number | null {
    return null
  }

  /** What lies outside the axis is moved to its nearest end. */
  getBoundedValueAt(_coord: number): number | null {
    return null
  }

  getBoundedCoordAt(_value: number): number | null {
    return null
  }

  /** The same rule inside the axis and outside. */
  getUnboundedCoordAt(_value: number): number | null {
    return null
  }

  /** Where bars and areas begin. */
  getBaselineCoord(): number | null {
    return null
  }

  /** A label with its middle at the coordinate, in both directions. */
  CreateLabel(context: KroContext, label: string, coord: number): KroText {
    const text = new KroText(context, label, coord, coord)
    text.setCSSStyle(new KroCSSStyle(this.Options.tickLabel.style))
    text.alignMiddle()
    text.alignCenter()
    return text
  }

  CreateGridLine(context: KroContext, stroke: KroStroke, coord: number): KroLine {
    const line = new KroLine(context, coord, coord, coord, coord)
    line.setStroke(stroke)
    line.setPixelHinting(true)
    line.setMouseEnabled(false)
    return line
  }

  getMajorTickCount(): number | null {
    return null
  }

  setMajorTickCount(_count: number): void {}

  getMinorTickCount(): number | null {
    return null
  }

  setMinorTickCount(_count: number): void {}

  getMajorIncrement(): number | null {
    return null
  }

  getMinorIncrement(): number | null {
    return null
  }
}
KroObj.createSubclass(KroAxisInfo, KroObj, 'KroAxisInfo')

export function strokeOf({ lineColor, lineWidth }: AxisLineOptions): KroSolidStroke {
  return new KroSolidStroke(lineColor, 1, lineWidth)
}
