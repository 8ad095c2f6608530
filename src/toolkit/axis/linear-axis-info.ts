import { KroObj, KroStyleUtils } from '#toolkit'
import { KroAxisInfo } from './axis-info.ts'
import { isHorizontal } from './options.ts'

/** Base class of numeric and time axes, on which coordinates are proportional to values. */
export class KroLinearAxisInfo extends KroAxisInfo {
  declare _minValue: number
  declare _maxValue: number
  /** The coordinates of the two. On a vertical axis, the smallest value is at the bottom. */
  declare _minCoord: number
  declare _maxCoord: number

  /** Sets the values at the ends of the axis, and how many pixels these ends are inside the space. */
  SetExtent(minValue: number, maxValue: number, startOffset = 0, endOffset = 0): void {
    const ends = [this.StartCoord + startOffset, this.EndCoord - endOffset] as const
    const isMirrored = isHorizontal(this.Options) ? KroStyleUtils.isLocaleR2L() : true
    ;[this._minCoord, this._maxCoord] = isMirrored ? [ends[1], ends[0]] : ends
    this._minValue = minValue
    this._maxValue = maxValue
  }

  override getUnboundedCoordAt(value: number): number {
    const span = this._maxValue - this._minValue
    // A single value is in the middle.
    const ratio = span ? (value - this._minValue) / span : 0.5
    return this._minCoord + ratio * (this._maxCoord - this._minCoord)
  }

  /** Tolerates floating-point errors: 0.1 + 0.2 is on an axis that ends at 0.3. */
  override getCoordAt(value: number): number | null {
    const [min, max] = [this._minValue, this._maxValue]
    const error = 1e-13 * Math.max(Math.abs(min), Math.abs(max))
    const isInside = min - error <= value && value <= max + error
    return isInside ? this.getUnboundedCoordAt(value) : null
  }

  override getBoundedCoordAt(value: number): number | null {
    return this.getCoordAt(clamp(value, this._minValue, this._maxValue))
  }

  override getValueAt(coord: number): number | null {
    const length = this._maxCoord - this._minCoord
    const ratio = length ? (coord - this._minCoord) / length : 0
    const isInside = coord === this._minCoord || (0 <= ratio && ratio <= 1 && length !== 0)
    return isInside ? this._minValue + ratio * (this._maxValue - this._minValue) : null
  }

  override getBoundedValueAt(coord: number): number | null {
    const [start, end] = [this._minCoord, this._maxCoord].sort((a, b) => a - b) as [number, number]
    return this.getValueAt(clamp(coord, start, end))
  }
}
KroObj.createSubclass(KroLinearAxisInfo, KroAxisInfo, 'KroLinearAxisInfo')

function clamp(value: number, min: number, max: number): number {
  return Math.min(Math.max(value, min), max)
}
