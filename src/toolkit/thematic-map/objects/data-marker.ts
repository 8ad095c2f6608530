import { type KroMarker, KroObj, type KroPoint, KroRectangle, type KroText } from '#toolkit'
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
  /** Relative to the centre of the marker. */
  declare _labelBox: KroRectangle

  constructor(marker?: KroMarker, center?: KroPoint, ...args: DataObjectArgs) {
    super()
    if (new.target !== KroMapDataMarker) return
    this.InitPoint(marker!, center!, args)
    this._labelBox = new KroRectangle()
  }

  /** The marker also uses this colour to show that it is selected or under the pointer. */
  override setDatatipColor(color?: string): void {
    super.setDatatipColor(color)
    this.Shape.setDataColor(this.getDatatipColor())
  }

  getLabel(): KroText | undefined {
    return this._label
  }

  /** Places the label above the marker, below it or, for any other position, on it. */
  setLabel(label: KroText | undefined, position?: string): void {
    if (this._label) this.Shape.removeChild(this._label)
    this._label = label
    this._labelBox = new KroRectangle()
    if (!label) return
    const halfHeight = this.Shape.getScaledHeight() / 2
    const { w, h } = label.getDimensions()
    const y = position === 'top' ? -halfHeight - h : position === 'bottom' ? halfHeight : -h / 2
    this._labelBox = new KroRectangle(-w / 2, y, w, h)
    label.alignMiddle()
    label.setY(y)
    this.Shape.addChild(label)
  }

  getReach(): number {
    return this.Shape.getSize() + Math.max(this._labelBox.w, this._labelBox.h)
  }

  getShapeSize(): { w: number; h: number } {
    return { w: this.Shape.getScaledWidth(), h: this.Shape.getScaledHeight() }
  }

  getTextBox(zoom: number): KroRectangle | undefined {
    if (!this._label || !this.isShown() || !this.Shape.getVisible()) return undefined
    const { x, y, w, h } = this._labelBox
    return new KroRectangle(this.Center.x * zoom + x, this.Center.y * zoom + y, w, h)
  }

  setTextVisible(isVisible: boolean): void {
    this._label!.setVisible(isVisible)
  }

  override _getHiddenLabel(): string | undefined {
    return this._label?.getVisible() === false ? this._label.getTextString() : undefined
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
