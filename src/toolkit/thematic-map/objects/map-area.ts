import {
  type KroContainer,
  type KroContext,
  type KroDisplayable,
  type KroFill,
  KroObj,
  KroPath,
  KroPatternFill,
  type KroRectangle,
  KroSelectionEffectUtils,
  type KroSolidStroke,
  type LogicalObject,
} from '#toolkit'
import type { MapPart } from '../layers/map-change.ts'
import type { KroMapLabel } from './map-label.ts'
import { patternAt, strokeAt } from './paints.ts'

/** One area of a base map, with its name. */
export class KroMapArea extends KroPath implements LogicalObject, MapPart {
  static readonly _DEFAULT_FILL_COLOR = '#B8CDEC'
  static readonly _DEFAULT_STROKE_COLOR = '#FFFFFF'
  static readonly _DEFAULT_STROKE_ALPHA = 1
  static readonly _DEFAULT_STROKE_WIDTH = 0.5

  declare _areaName: string
  declare _tooltip: string | undefined
  declare _bSelectable: boolean
  declare _isSelected: boolean
  /** The border, with its width on the screen. It is applied once the zoom is known. */
  declare _screenStroke: KroSolidStroke | undefined
  declare _zoom: number | undefined
  declare _pattern: KroPatternFill | undefined
  declare _label: KroMapLabel | undefined
  declare _isLabelAllowed: boolean
  declare _layer: KroContainer

  constructor(context?: KroContext, outline?: string, areaName?: string) {
    super()
    if (new.target === KroMapArea) this.Init(context!, outline, areaName)
  }

  override Init(context: KroContext, outline?: string, areaName?: string): void {
    super.Init(context, outline)
    this._areaName = areaName!
    this._bSelectable = false
    this._isSelected = false
    this._isLabelAllowed = true
  }

  /** Returns the id of the area. */
  getAreaName(): string {
    return this._areaName
  }

  getTooltip(): string | undefined {
    return this._tooltip
  }

  setTooltip(tooltip: string | undefined): void {
    this._tooltip = tooltip
  }

  isSelectable(): boolean {
    return this._bSelectable
  }

  setSelectable(isSelectable: boolean): void {
    this._bSelectable = isSelectable
    this.setCursor(isSelectable ? KroSelectionEffectUtils.getSelectingCursor() : undefined)
  }

  isSelected(): boolean {
    return this._isSelected
  }

  /** Only stores the state. The look of a selected area is up to its data object. */
  setSelected(isSelected: boolean): void {
    this._isSelected = isSelected
  }

  /** Returns a new area of the same shape. */
  getOutline(): KroMapArea {
    return new KroMapArea(this.getContext(), this.getCmds(), this._areaName)
  }

  getLabel(): KroMapLabel | undefined {
    return this._label
  }

  setLabel(label: KroMapLabel | undefined): void {
    this._label?.remove()
    this._label = label
    this._updateLabel()
  }

  /** The name is not allowed if a marker needs its place. */
  setLabelAllowed(isAllowed: boolean): void {
    if (isAllowed === this._isLabelAllowed) return
    this._isLabelAllowed = isAllowed
    this._label?.remove()
    this._updateLabel()
  }

  /** Sets the container that the area is added to when it is shown. */
  setLayer(layer: KroContainer): void {
    this._layer = layer
    if (this.isShown()) layer.addChild(this)
  }

  isShown(): boolean {
    return !!this.getParent()
  }

  show(): void {
    this._layer.addChild(this)
    this._updateLabel()
  }

  hide(): void {
    this.removeFromParent()
    this._label?.remove()
  }

  /** Returns all visible parts of the area. */
  getShownParts(): KroDisplayable[] {
    return [this, ...(this._label?.getDisplayables() ?? [])]
  }

  _updateLabel(): void {
    if (!this._zoom || !this._label || !this._isLabelAllowed || !this.isShown()) return
    this._label.update(this._zoom, this)
  }

  /** A pattern has its original size when the map is first shown, and is then scaled with the map. */
  override setFill(fill?: KroFill): void {
    this._pattern = fill instanceof KroPatternFill ? fill : undefined
    if (!this._pattern) super.setFill(fill)
    else if (this._zoom) super.setFill(patternAt(this._pattern, this._zoom))
    this._label?.followFill(this)
  }

  setScreenStroke(stroke: KroSolidStroke): void {
    this._screenStroke = stroke
    if (this._zoom) this.setStroke(strokeAt(stroke, this._zoom))
  }

  setView(view: KroRectangle, zoom: number): void {
    this._label?.setView(view, zoom)
  }

  /** During a zoom gesture, strokes are scaled with the map: new strokes for all areas would take a whole frame. */
  HandleZoomEvent(zoom: number, isZooming = false): void {
    this._zoom = zoom
    if (this._pattern) super.setFill(patternAt(this._pattern, zoom))
    if (this._screenStroke && !isZooming) this.setStroke(strokeAt(this._screenStroke, zoom))
    this._updateLabel()
  }
}
KroObj.createSubclass(KroMapArea, KroPath, 'KroMapArea')
