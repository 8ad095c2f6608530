import { type KroMarker, KroObj, type KroPoint, type KroText } from '#toolkit'
import type { DataObjectArgs } from './data-object.ts'
import { KroMapDataPoint } from './data-point.ts'

export class KroMapDataMarker extends KroMapDataPoint {
  static readonly DEFAULT_MARKER_COLOR = '#61719F'
  static readonly DEFAULT_MARKER_STROKE_COLOR = '#FFFFFF'
  static readonly DEFAULT_MARKER_STROKE_WIDTH = 0.5
  static readonly DEFAULT_MARKER_ALPHA = 0.7
  static readonly DEFAULT_MARKER_SIZE = 8
  static readonly DEFAULT_MARKER_SHAPE = 'c'

  declare Shape: KroMarker
  declare _label: KroText | undefined
  declare _labelSize: number

  constructor(marker?: KroMarker, center?: KroPoint, ...args: DataObjectArgs) {
    super()
    if (new.target !== KroMapDataMarker) return
    this.InitPoint(marker!, center!, args)
    this._labelSize = 0
  }

  /** The marker shows in this colour that it is selected or under the pointer. */
  override setDatatipColor(color?: string): void {
    super.setDatatipColor(color)
    this.Shape.setDataColor(this.getDatatipColor())
  }

  getLabel(): KroText | undefined {
    return this._label
  }

  /** Above the marker, below it or, for any other position, on it. */
  setLabel(label: KroText | undefined, position?: string): void {
    if (this._label) this.Shape.removeChild(this._label)
    this._label = label
    this._labelSize = 0
    if (!label) return
    const halfHeight = this.Shape.getScaledHeight() / 2
    const { w, h } = label.getDimensions()
    this._labelSize = Math.max(w, h)
    label.alignMiddle()
    label.setY(position === 'top' ? -halfHeight - h : position === 'bottom' ? halfHeight : -h / 2)
    this.Shape.addChild(label)
  }

  getReach(): number {
    return this.Shape.getSize() + this._labelSize
  }

  setSelected(isSelected: boolean): void {
    this.Shape.setSelected(isSelected)
  }

  showHoverEffect(): void {
    this.Shape.showHoverEffect()
  }

  hideHoverEffect(): void {
    this.Shape.hideHoverEffect()
  }
}
KroObj.createSubclass(KroMapDataMarker, KroMapDataPoint, 'KroMapDataMarker')
