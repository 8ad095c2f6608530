import { type KroContext, type KroLine, KroMath, KroObj, type KroRectangle } from '#toolkit'
import { strokeOf } from './axis-info.ts'
import { KroChartTextUtils } from './chart-text.ts'
import type { LabelRow, PlacedLabel } from './label-row.ts'
import { KroLinearAxisInfo } from './linear-axis-info.ts'
import type { AxisData, AxisScaleOptions } from './options.ts'
import {
  isWithinDay,
  stepsFor,
  TIME_UNITS,
  tickText,
  timeText,
  turnsBetween,
  unitOfSpan,
  unitOfTimes,
} from './time-scale.ts'

/** The model of a time axis, from the first time of the data to the last. Its values are milliseconds. */
export class KroTimeAxisInfo extends KroLinearAxisInfo {
  static readonly TIME_SECOND = TIME_UNITS.SECOND
  static readonly TIME_MINUTE = TIME_UNITS.MINUTE
  static readonly TIME_HOUR = TIME_UNITS.HOUR
  static readonly TIME_DAY = TIME_UNITS.DAY
  static readonly TIME_MONTH = TIME_UNITS.MONTH
  static readonly TIME_YEAR = TIME_UNITS.YEAR

  static readonly unitOfTimes = unitOfTimes

  /** The unit in which the times differ. */
  declare _innerIncrement: number
  /** The coordinates of the ticks whose labels were laid out last. */
  declare _ticks: number[] | undefined

  constructor(data?: AxisData, options?: AxisScaleOptions, availSpace?: KroRectangle) {
    super()
    if (new.target === KroTimeAxisInfo) this.Init(data!, options!, availSpace!)
  }

  override Init(data: AxisData, options: AxisScaleOptions, availSpace: KroRectangle): void {
    super.Init(data, options, availSpace)
    const first = KroMath.numberIn(data.minDataValue) ?? Number.NaN
    const last = KroMath.numberIn(data.maxDataValue) ?? Number.NaN
    this.SetExtent(
      first,
      last,
      KroMath.numberIn(options.startGroupOffset),
      KroMath.numberIn(options.endGroupOffset),
    )
    this._innerIncrement = data.timeUnit ?? unitOfSpan(first, last)
  }

  /** Places the ticks as close together as their labels allow. */
  override PlaceLabels(row: LabelRow): PlacedLabel[] {
    const labels = row.thin(this._findLabels(row))
    this._ticks = labels.map(({ tick }) => tick)
    return labels
  }

  /** Returns the labels of the shortest step at which all have room. If there is none, some of them have to be omitted. */
  _findLabels(row: LabelRow): PlacedLabel[] {
    const [first, last] = [this._minValue, this._maxValue]
    const place = (time: number, text: string) =>
      row.place({ text: this._convert(time) ?? text, coord: this.getUnboundedCoordAt(time) })
    // If no unit begins between the ends, the first time is the only label.
    let labels = [place(first, this.formatLabel(first))].filter(({ lines: [text] }) => text)
    let finer: PlacedLabel[] = []
    // A label takes the width of at least four letters: three for the text and one for the gap.
    const most = (this.EndCoord - this.StartCoord) / (4 * row.gap)
    for (const step of stepsFor(first, last, this._innerIncrement, most)) {
      const ticks = turnsBetween(first, last, step)
      if (!ticks.length) return labels
      // A single label does not show the span, so every second month, for example, is better than one quarter.
      if (ticks.length === 1 && finer.length > 1) return finer
      labels = ticks.map(time => place(time, tickText(time, step.unit, first, last)))
      // A converter may write only the month, so that neighbouring labels are the same.
      const differ = labels.every(({ lines: [text] }, i) => text !== labels[i - 1]?.lines[0])
      if (differ && labels.every(label => row.hasPlace(label)) && row.areApart(labels)) return labels
      // Over several days, the labels that are left might be "12:00" twice, without the date between them.
      if (differ && (step.unit >= TIME_UNITS.DAY || isWithinDay(first, last))) finer = row.thin(labels)
    }
    return labels
  }

  override getGridLines(context: KroContext): KroLine[] {
    const { majorTick } = this.Options
    if (majorTick.rendered !== true) return []
    if (!this._ticks) this.layOutLabels(context)
    const stroke = strokeOf(majorTick)
    return this._ticks!.map(coord => this.CreateGridLine(context, stroke, coord))
  }

  /** Formats a time so that it differs from the others in the data. */
  formatLabel(time: number): string {
    return this._convert(time) ?? timeText(time, this._innerIncrement, this._minValue, this._maxValue)
  }

  _convert(time: number): string | undefined {
    const converter = KroChartTextUtils.usableConverter(this.Options.tickLabel.converter)
    return converter?.getAsString(new Date(time))
  }
}
KroObj.createSubclass(KroTimeAxisInfo, KroLinearAxisInfo, 'KroTimeAxisInfo')
