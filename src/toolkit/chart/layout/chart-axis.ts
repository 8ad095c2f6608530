import { type AxisPosition, KroAxis, KroGroupAxisInfo, KroTimeAxisInfo } from '#axis'
import { type KroContext, type KroLine, KroObj } from '#toolkit'

type AxisArgs = ConstructorParameters<typeof KroAxis>

/**
 * An axis as the plot area needs it: where values lie on it, how wide a group is, and its lines. It knows once it has
 * been laid out.
 */
export class KroChartAxis extends KroAxis {
  declare _timeStep: number | undefined

  constructor(...args: AxisArgs) {
    super()
    if (new.target === KroChartAxis) this.Init(...(args as Required<AxisArgs>))
  }

  /** All that it was laid out with. */
  getOptions() {
    return this.Info!.getOptions()
  }

  /** Null for a value outside the axis. */
  getCoordAt(value: number): number | null {
    return this.Info?.getCoordAt(value) ?? null
  }

  getValueAt(coord: number): number | null {
    return this.Info?.getValueAt(coord) ?? null
  }

  /** A value outside the axis counts as the end that is nearer. */
  getBoundedCoordAt(value: number): number | null {
    return this.Info?.getBoundedCoordAt(value) ?? null
  }

  getBoundedValueAt(coord: number): number | null {
    return this.Info?.getBoundedValueAt(coord) ?? null
  }

  getUnboundedCoordAt(value: number): number | null {
    return this.Info?.getUnboundedCoordAt(value) ?? null
  }

  getBaselineCoord(): number | null {
    return this.Info?.getBaselineCoord() ?? null
  }

  getAxisLine(context: KroContext): KroLine | null {
    return this.Info?.getAxisLine(context) ?? null
  }

  getGridLines(context: KroContext): KroLine[] {
    return this.Info?.getGridLines(context) ?? []
  }

  getMajorTickCount(): number | null {
    return this.Info?.getMajorTickCount() ?? null
  }

  setMajorTickCount(count: number): void {
    this.Info?.setMajorTickCount(count)
  }

  getMinorTickCount(): number | null {
    return this.Info?.getMinorTickCount() ?? null
  }

  setMinorTickCount(count: number): void {
    this.Info?.setMinorTickCount(count)
  }

  getMajorIncrement(): number | null {
    return this.Info?.getMajorIncrement() ?? null
  }

  getMinorIncrement(): number | null {
    return this.Info?.getMinorIncrement() ?? null
  }

  /** The chart gives each axis its side. */
  getPosition(): AxisPosition {
    return this.Options.position!
  }

  isGroupAxis(): boolean {
    return this.Info instanceof KroGroupAxisInfo
  }

  isTimeAxis(): boolean {
    return this.Info instanceof KroTimeAxisInfo
  }

  /** A time as the labels show it. */
  formatLabel(time: number): string | undefined {
    return this.Info instanceof KroTimeAxisInfo ? this.Info.formatLabel(time) : undefined
  }

  /** How much of a time axis belongs to one time, in milliseconds; undefined: all of it. */
  setTimeStep(step: number | undefined): void {
    this._timeStep = step
  }

  /** In pixels; 0 on an axis of numbers. */
  getGroupWidth(): number {
    const model = this.Info!
    if (this.isGroupAxis()) return Math.abs(model.getCoordAt(1)! - model.getCoordAt(0)!)
    if (!this.isTimeAxis()) return 0
    if (!this._timeStep) return Math.abs(model.EndCoord - model.StartCoord)
    return Math.abs(model.getUnboundedCoordAt(this._timeStep)! - model.getUnboundedCoordAt(0)!)
  }
}
KroObj.createSubclass(KroChartAxis, KroAxis, 'KroChartAxis')
