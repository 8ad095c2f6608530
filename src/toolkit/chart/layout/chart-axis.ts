import { type AxisPosition, KroAxis, KroGroupAxisInfo, KroTimeAxisInfo } from '#axis'
import { type KroContext, type KroLine, KroObj } from '#toolkit'

type AxisArgs = ConstructorParameters<typeof KroAxis>

/**
 * Adds what the plot area needs to know of an axis: the coordinates of values, the width of a group, and the lines. All
 * of it is available once the axis has been laid out.
 */
export class KroChartAxis extends KroAxis {
  declare _timeStep: number | undefined

  constructor(...args: AxisArgs) {
    super()
    if (new.target === KroChartAxis) this.Init(...(args as Required<AxisArgs>))
  }

  /** Returns the options that the axis was laid out with. */
  getOptions() {
    return this.Info!.getOptions()
  }

  /** Returns null for a value outside the axis. */
  getCoordAt(value: number): number | null {
    return this.Info?.getCoordAt(value) ?? null
  }

  getValueAt(coord: number): number | null {
    return this.Info?.getValueAt(coord) ?? null
  }

  /** Clamps a value outside the axis to the nearer end. */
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

  /** Always set, as the chart gives each axis a position. */
  getPosition(): AxisPosition {
    return this.Options.position!
  }

  isGroupAxis(): boolean {
    return this.Info instanceof KroGroupAxisInfo
  }

  isTimeAxis(): boolean {
    return this.Info instanceof KroTimeAxisInfo
  }

  /** Formats a time like the axis labels. */
  formatLabel(time: number): string | undefined {
    return this.Info instanceof KroTimeAxisInfo ? this.Info.formatLabel(time) : undefined
  }

  /** Sets how many milliseconds of a time axis belong to one time. If undefined, one time takes up the whole axis. */
  setTimeStep(step: number | undefined): void {
    this._timeStep = step
  }

  /** Returns the width of a group in pixels, or 0 on a numeric axis. */
  getGroupWidth(): number {
    const model = this.Info!
    if (this.isGroupAxis()) return Math.abs(model.getCoordAt(1)! - model.getCoordAt(0)!)
    if (!this.isTimeAxis()) return 0
    if (!this._timeStep) return Math.abs(model.EndCoord - model.StartCoord)
    return Math.abs(model.getUnboundedCoordAt(this._timeStep)! - model.getUnboundedCoordAt(0)!)
  }
}
KroObj.createSubclass(KroChartAxis, KroAxis, 'KroChartAxis')
