import { type KroContext, type KroLine, KroMath, KroObj, type KroRectangle } from '#toolkit'
import { strokeOf, type TickLabel } from './axis-info.ts'
import { KroChartTextUtils } from './chart-text.ts'
import { KroLinearAxisInfo } from './linear-axis-info.ts'
import type { AxisData, AxisScaleOptions } from './options.ts'
import { TIME_UNITS, timesBetween, timeText, timeUnitFor } from './time-scale.ts'

/** The model of a time axis, from the first time of the data to the last. Its values are milliseconds. */
export class KroTimeAxisInfo extends KroLinearAxisInfo {
  static readonly TIME_SECOND = TIME_UNITS.SECOND
  static readonly TIME_MINUTE = TIME_UNITS.MINUTE
  static readonly TIME_HOUR = TIME_UNITS.HOUR
  static readonly TIME_DAY = TIME_UNITS.DAY
  static readonly TIME_MONTH = TIME_UNITS.MONTH
  static readonly TIME_YEAR = TIME_UNITS.YEAR

  /** The unit by which the labels step. */
  declare _innerIncrement: number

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
    this._innerIncrement = timeUnitFor(first, last)
  }

  override GetTickLabels(): TickLabel[] {
    return this._ticks().map(time => ({
      text: this.formatLabel(time),
      coord: this.getUnboundedCoordAt(time),
    }))
  }

  override getGridLines(context: KroContext): KroLine[] {
    const { majorTick } = this.Options
    if (majorTick.rendered !== true) return []
    const stroke = strokeOf(majorTick)
    return this._ticks().map(time => this.CreateGridLine(context, stroke, this.getUnboundedCoordAt(time)))
  }

  /** The time as the labels of this axis show it. */
  formatLabel(time: number): string {
    const date = new Date(time)
    const converter = KroChartTextUtils.usableConverter(this.Options.tickLabel.converter)
    return converter?.getAsString(date) ?? timeText(date, this._innerIncrement)
  }

  _ticks(): number[] {
    const pixels = this.EndCoord - this.StartCoord
    return timesBetween(this._minValue, this._maxValue, this._innerIncrement, pixels)
  }
}
KroObj.createSubclass(KroTimeAxisInfo, KroLinearAxisInfo, 'KroTimeAxisInfo')
