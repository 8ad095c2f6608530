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

/** The subclasses that `newInstance` chooses from import this module, so it finds them by their type names. */
type AxisInfoClass = new (data: AxisData, options: AxisScaleOptions, availSpace: KroRectangle) => KroAxisInfo

/**
 * The model of an axis in a given space. It converts between values and coordinates, and creates the labels and the
 * grid lines of the ticks. Methods that a kind of axis does not support return null.
 */
export class KroAxisInfo extends KroObj {
  /** The left or top end, and the right or bottom end. */
  declare StartCoord: number
  declare EndCoord: number
  declare Data: AxisData
  /** Labels and lines need all options, coordinates only those of `AxisScaleOptions`. */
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

  /** Returns the labels that have room, in the order of the values. Each line of a label is a text of its own. */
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

  /** Each kind of axis decides how to fit its labels into the room. */
  PlaceLabels(_row: LabelRow): PlacedLabel[] {
    return []
  }

  /** Returns null if the axis shows no line. The caller sets the end points. */
  getAxisLine(context: KroContext): KroLine | null {
    const { axisLine } = this.Options
    return axisLine.rendered ? this.CreateGridLine(context, strokeOf(axisLine), 0) : null
  }

  /** Returns the lines in the order of drawing. The caller sets their extent across the axis. */
  getGridLines(_context: KroContext): KroLine[] {
    return []
  }

  /** Returns null for a coordinate outside the axis. */
  getValueAt(_coord: number): number | null {
    return null
  }

  /** Returns null for a value outside the axis. */
  getCoordAt(_value: number): number | null {
    return null
  }

  /** Clamps the coordinate to the ends of the axis. */
  getBoundedValueAt(_coord: number): number | null {
    return null
  }

  getBoundedCoordAt(_value: number): number | null {
    return null
  }

  /** Also returns a coordinate for a value outside the axis. */
  getUnboundedCoordAt(_value: number): number | null {
    return null
  }

  /** Returns the coordinate at which bars and areas begin. */
  getBaselineCoord(): number | null {
    return null
  }

  /** Returns a label that is centred at the coordinate in both directions. */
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
