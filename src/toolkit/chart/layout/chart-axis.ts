import type { KroContext, KroDisplayable, KroLine } from '#toolkit'

/** An axis as the plot area needs it: where values lie on it, how wide a group is, and its lines. */
export interface KroChartAxis extends KroDisplayable {
  /** The options that the axis was laid out with; the layout writes the increments of the second value axis into them. */
  getOptions(): { majorIncrement: number | null; minorIncrement: number | null }
  /** Null for a value outside the axis. */
  getCoordAt(value: number): number | null
  getValueAt(coord: number): number | null
  /** A value outside the axis counts as the end that is nearer. */
  getBoundedCoordAt(value: number): number | null
  getBoundedValueAt(coord: number): number | null
  getUnboundedCoordAt(value: number): number | null
  getBaselineCoord(): number | null
  getAxisLine(context: KroContext): KroLine | null
  getGridLines(context: KroContext): KroLine[]
  getMajorTickCount(): number | null
  getMinorTickCount(): number | null
  setMajorTickCount(count: number): void
  setMinorTickCount(count: number): void
  getMajorIncrement(): number | null
  getMinorIncrement(): number | null
  getPosition(): string
  /** A value as the labels of the axis show it. */
  formatLabel(value: number): string
  isGroupAxis(): boolean
  isTimeAxis(): boolean
  /** In pixels; 0 on an axis of numbers. */
  getGroupWidth(): number
}
