import {
  type KroContext,
  type KroLine,
  KroMath,
  KroNumberText,
  KroObj,
  type KroRectangle,
  KroStyleUtils,
} from '#toolkit'
import { KroAxisInfo, strokeOf } from './axis-info.ts'
import { placeNames } from './group-names.ts'
import type { LabelRow, PlacedLabel } from './label-row.ts'
import { type AxisData, type AxisGroup, type AxisScaleOptions, isHorizontal } from './options.ts'

/** The model of an axis of groups, which are evenly spaced. Its values are the indexes of the groups. */
export class KroGroupAxisInfo extends KroAxisInfo {
  declare _groups: AxisGroup[]
  declare _startOffset: number
  /** The distance from one group to the next. Negative on a mirrored axis. */
  declare _incr: number

  constructor(data?: AxisData, options?: AxisScaleOptions, availSpace?: KroRectangle) {
    super()
    if (new.target === KroGroupAxisInfo) this.Init(data!, options!, availSpace!)
  }

  override Init(data: AxisData, options: AxisScaleOptions, availSpace: KroRectangle): void {
    super.Init(data, options, availSpace)
    if (isHorizontal(options) && KroStyleUtils.isLocaleR2L()) {
      ;[this.StartCoord, this.EndCoord] = [this.EndCoord, this.StartCoord]
    }
    this._groups = data.groups ?? []
    this._startOffset = Math.max(0, KroMath.numberIn(options.startGroupOffset) ?? 0)
    const endOffset = Math.max(0, KroMath.numberIn(options.endGroupOffset) ?? 0)
    let steps = this._startOffset + endOffset + Math.max(1, this._groups.length) - 1
    if (!steps) {
      // A single group has the whole axis to itself.
      this._startOffset = 0.5
      steps = 1
    }
    this._incr = (this.EndCoord - this.StartCoord) / steps
  }

  override PlaceLabels(row: LabelRow): PlacedLabel[] {
    const names = this._groups.map((group, i) => ({ text: labelOf(group), coord: this._coordOf(i) }))
    return placeNames(names, Math.abs(this._incr), row)
  }

  override getGridLines(context: KroContext): KroLine[] {
    const { majorTick } = this.Options
    if (majorTick.rendered !== true) return []
    const stroke = strokeOf(majorTick)
    return this._groups.map((_, i) => this.CreateGridLine(context, stroke, this._coordOf(i)))
  }

  /** Returns the index of the nearest group. It is not clamped: there may be no group with this index. */
  override getValueAt(coord: number): number | null {
    if (!this._incr) return null
    return Math.round((coord - this.StartCoord) / this._incr - this._startOffset)
  }

  override getCoordAt(index: number): number | null {
    return index < 0 ? null : this._coordOf(index)
  }

  _coordOf(index: number): number {
    return this.StartCoord + this._incr * (this._startOffset + index)
  }
}
KroObj.createSubclass(KroGroupAxisInfo, KroAxisInfo, 'KroGroupAxisInfo')

function labelOf(group: AxisGroup): string {
  return KroNumberText.writeName((typeof group === 'object' ? group?.name || group?.id : group) ?? '')
}
