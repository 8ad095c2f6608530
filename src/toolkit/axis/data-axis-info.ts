import { type KroContext, type KroLine, KroNumberText, KroObj, type KroRectangle } from '#toolkit'
import { strokeOf } from './axis-info.ts'
import { KroChartBundle } from './chart-bundle.ts'
import { KroChartTextUtils } from './chart-text.ts'
import type { LabelRow, PlacedLabel } from './label-row.ts'
import { KroLinearAxisInfo } from './linear-axis-info.ts'
import { decimalsOfTicks, wholeIfNear, withoutError } from './numbers.ts'
import { numericScale, scaleInSteps } from './numeric-scale.ts'
import type { AxisData, AxisScaleOptions } from './options.ts'
import { KroLinearScaleAxisValueFormatter } from './value-formatter.ts'

/** The model of a numeric axis. */
export class KroDataAxisInfo extends KroLinearAxisInfo {
  declare _majorIncrement: number
  declare _minorIncrement: number
  /** The length of the axis in major increments. */
  declare _majorTickCount: number
  /** The number of minor increments in a major one. */
  declare _minorTickCount: number

  constructor(data?: AxisData, options?: AxisScaleOptions, availSpace?: KroRectangle) {
    super()
    if (new.target === KroDataAxisInfo) this.Init(data!, options!, availSpace!)
  }

  override Init(data: AxisData, options: AxisScaleOptions, availSpace: KroRectangle): void {
    super.Init(data, options, availSpace)
    const length = this.EndCoord - this.StartCoord
    const scale = numericScale(data.minDataValue, data.maxDataValue, options, length)
    this.SetExtent(scale.min, scale.max)
    this._majorIncrement = scale.majorIncrement
    this._minorIncrement = scale.minorIncrement
    this._majorTickCount = wholeIfNear((scale.max - scale.min) / scale.majorIncrement)
    this._minorTickCount = withoutError(scale.majorIncrement / scale.minorIncrement)
    if (data.tickCounts) {
      this.setMajorTickCount(data.tickCounts.major)
      this.setMinorTickCount(data.tickCounts.minor)
    }
  }

  /** A value that the axis leaves out by rounding its ends is at the end: -0.5 on an axis from 0 to ten million. */
  override getCoordAt(value: number): number | null {
    const [min, max] = [this._minValue, this._maxValue]
    const end = Math.min(Math.max(value, min), max)
    return super.getCoordAt(Math.abs(value - end) < 1e-6 * (max - min) ? end : value)
  }

  /**
   * If there is little room, only every second number is shown below the plot, or all numbers are shortened. More
   * numbers are omitted only if that is not enough.
   */
  override PlaceLabels(row: LabelRow): PlacedLabel[] {
    const format = this._valueFormat()
    const tolerance = this._majorIncrement / 100
    const ticks = this._majorTicks()
      .map(value => ({ value, text: format(value) }))
      // A converter may round 1.5 to 2. Labels that are no longer right are left out.
      .filter(({ value, text }) => KroNumberText.isRight(text, value, tolerance))
    const values = ticks.map(({ value }) => value)
    const texts = ticks.map(({ text }) => text)
    const place = (texts: string[]) =>
      values.map((value, i) =>
        row.place({
          text: KroChartTextUtils.keepSign(texts[i]!, value),
          coord: this.getBoundedCoordAt(value)!,
        }),
      )
    // On a vertical axis, shorter texts would not be further apart.
    const haveRoom = (labels: PlacedLabel[]) =>
      labels.every(label => row.hasPlace(label)) && (!row.isHorizontal || row.areApart(labels))

    const kept = Math.max(0, values.indexOf(0))
    let labels = place(texts)
    const fewer = row.isHorizontal ? row.thin(labels, kept) : []
    if (fewer.length > 2 && fewer.length * 2 >= labels.length) return fewer
    for (const shorter of haveRoom(labels) ? [] : KroNumberText.shorten(values, texts)) {
      labels = place(shorter)
      if (haveRoom(labels)) break
    }
    return row.thin(labels, kept)
  }

  /** The minor lines after a major tick come before its own line. */
  override getGridLines(context: KroContext): KroLine[] {
    const { majorTick, minorTick } = this.Options
    if (majorTick.rendered === false && !minorTick.rendered) return []
    const majorStroke = strokeOf(majorTick)
    const minorStroke = strokeOf(minorTick)
    return this._majorTicks().flatMap(value => {
      const minors = minorTick.rendered ? this._minorTicksAfter(value) : []
      const lines = minors.map(minor => this.CreateGridLine(context, minorStroke, this.getCoordAt(minor)!))
      if (majorTick.rendered !== false) {
        lines.push(this.CreateGridLine(context, majorStroke, this.getBoundedCoordAt(value)!))
      }
      return lines
    })
  }

  override getBaselineCoord(): number | null {
    return this.getBoundedCoordAt(0)
  }

  override getMajorTickCount(): number {
    return this._majorTickCount
  }

  /** Divides the axis into the given number of round steps. The minor steps do not change until they are set. */
  override setMajorTickCount(count: number): void {
    const scale = scaleInSteps(this.Data.minDataValue, this.Data.maxDataValue, this.Options, count)
    this._minValue = scale.min
    this._maxValue = scale.max
    this._majorIncrement = scale.majorIncrement
    this._majorTickCount = count
  }

  override getMinorTickCount(): number {
    return this._minorTickCount
  }

  override setMinorTickCount(count: number): void {
    this._minorTickCount = count
    this._minorIncrement = this._majorIncrement / count
  }

  override getMajorIncrement(): number {
    return this._majorIncrement
  }

  override getMinorIncrement(): number {
    return this._minorIncrement
  }

  _majorTicks(): number[] {
    const ticks: number[] = []
    for (let i = 0; i <= this._majorTickCount; i++) {
      ticks.push(withoutError(this._minValue + i * this._majorIncrement))
    }
    return ticks
  }

  _minorTicksAfter(majorTick: number): number[] {
    const ticks: number[] = []
    for (let i = 1; i < this._minorTickCount; i++) {
      const tick = withoutError(majorTick + i * this._minorIncrement)
      if (tick > this._maxValue) break
      ticks.push(tick)
    }
    return ticks
  }

  /** Returns the formatter of the labels, which have enough decimals for the exact value of each tick. */
  _valueFormat(): (value: number) => string {
    const { tickLabel } = this.Options
    const converter = KroChartTextUtils.usableConverter(tickLabel.converter)
    if (converter) return value => converter.getAsString(value)
    if (tickLabel.scaling) {
      const formatter = new KroLinearScaleAxisValueFormatter(
        new KroChartBundle(),
        this._minValue,
        this._maxValue,
        this._majorIncrement,
        tickLabel.scaling,
        tickLabel.autoPrecision,
      )
      return value => String(formatter.format(value))
    }
    const decimals = decimalsOfTicks(this._minValue, this._majorIncrement)
    return value => KroNumberText.write(value, decimals)
  }
}
KroObj.createSubclass(KroDataAxisInfo, KroLinearAxisInfo, 'KroDataAxisInfo')
