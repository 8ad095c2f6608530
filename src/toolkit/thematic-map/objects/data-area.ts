import {
  KroColorUtils,
  type KroCSSStyle,
  type KroDisplayable,
  KroObj,
  type KroRectangle,
  KroShadow,
  KroSolidStroke,
} from '#toolkit'
import { type DataObjectArgs, KroMapDataObject } from './data-object.ts'
import type { KroMapArea } from './map-area.ts'

/** The look of an area that is selected or under the pointer. */
export interface AreaStates {
  selected: KroSolidStroke
  hovered: KroSolidStroke
  shadow: KroShadow
}

/** The width of a selected area's border, as a fraction of the area's smaller side, and its minimum in pixels. */
const BORDER_SHARE = 0.1
const MIN_BORDER = 0.5

/** An area that is coloured by data. */
export class KroMapDataArea extends KroMapDataObject {
  static readonly _DEFAULT_SELECTED_STROKE_WIDTH = 1
  static readonly _DEFAULT_SELECTED_STROKE_COLOR = '#000000'
  static readonly _DEFAULT_DISCLOSED_STROKE_WIDTH = 2
  static readonly _DEFAULT_DISCLOSED_STROKE_COLOR = '#000000'
  static readonly _DEFAULT_HOVER_STROKE_WIDTH = 2
  static readonly _DEFAULT_HOVER_STROKE_COLOR = '#FFFFFF'
  static readonly _DEFAULT_SHADOW_COLOR = 'rgba(0,0,0,0.5)'

  declare Shape: KroMapArea
  declare _states: AreaStates
  declare _borderStroke: KroSolidStroke
  /** The label from the data, which replaces the name of the area. */
  declare _ownLabel: string | undefined
  /** The outline that is drawn above all areas while this one is under the pointer or drilled. */
  declare _hoverShape: KroMapArea | undefined
  declare _isHovered: boolean
  declare _isDrilled: boolean

  constructor(area?: KroMapArea, states?: AreaStates, ...args: DataObjectArgs) {
    super()
    if (new.target !== KroMapDataArea) return
    this.Init(...args)
    this.Shape = area!
    area!.setLayer(this._dataLayer.dataAreas)
    this._states = states!
    this._isHovered = false
    this._isDrilled = false
  }

  /** Sets the border that the area has while it is not selected. */
  setBorderStroke(stroke: KroSolidStroke): void {
    if (stroke === this._borderStroke) return
    this._borderStroke = stroke
    if (!this.isSelected()) this.Shape.setScreenStroke(stroke)
  }

  _setOwnLabel(label: string | undefined): void {
    this._ownLabel = label
  }

  override _getHiddenLabel(): string | undefined {
    return this.Shape.getLabel()?._isSeen() ? undefined : this._ownLabel
  }

  show(): void {
    this.Shape.show()
  }

  hide(): void {
    this.Shape.hide()
    this.hideHoverEffect()
  }

  override getShownParts(): KroDisplayable[] {
    return this.Shape.getShownParts()
  }

  /** All selected areas share one shadow. */
  setSelected(isSelected: boolean): void {
    const { selection, dataAreas } = this._dataLayer
    this.Shape.setSelected(isSelected)
    this.Shape.setScreenStroke(isSelected ? this._getSelectedStroke() : this._borderStroke)
    this.Shape.setLayer(isSelected ? selection : dataAreas)
    if (!selection.getNumChildren()) selection.removeAllDrawEffects()
    else if (!selection.getNumDrawEffects()) selection.addDrawEffect(this._states.shadow.clone())
  }

  /** Returns the border for the current zoom. It is narrower on a small area, to leave its colour visible. */
  _getSelectedStroke(): KroSolidStroke {
    const { selected } = this._states
    const { zoom = 1 } = this._dataLayer.getMapLayer().getDrawing()
    const { w, h } = this.Shape.getDimensions()
    const width = Math.max(MIN_BORDER, BORDER_SHARE * zoom * Math.min(w, h))
    if (width >= selected.getWidth()) return selected
    const narrow = selected.clone()
    narrow.setWidth(width)
    return narrow
  }

  showHoverEffect(): void {
    this._isHovered = true
    this._showOutline()
  }

  hideHoverEffect(): void {
    this._isHovered = false
    this._showOutline()
  }

  isDrilled(): boolean {
    return this._isDrilled
  }

  /** While the area is drilled, its outline stays around the areas within it. */
  setDrilled(isDrilled: boolean): void {
    if (isDrilled === this._isDrilled) return
    this._isDrilled = isDrilled
    this._isHovered = false
    this._showOutline()
  }

  _showOutline(): void {
    const layer = this._dataLayer.outlines
    if (!this._isHovered && !this._isDrilled) {
      if (this._hoverShape) layer.removeChild(this._hoverShape)
      this._hoverShape = undefined
      return
    }
    if (!this._hoverShape) {
      this._hoverShape = this.Shape.getOutline()
      this._hoverShape.setMouseEnabled(false)
      this._hoverShape.HandleZoomEvent(this._dataLayer.getMapLayer().getDrawing().zoom!)
      layer.addChild(this._hoverShape)
    }
    this._hoverShape.setScreenStroke(this._isHovered ? this._states.hovered : DRILLED_STROKE)
  }

  setView(view: KroRectangle, zoom: number): void {
    this.Shape.setView(view, zoom)
  }

  HandleZoomEvent(zoom: number, isZooming?: boolean): void {
    if (this.isSelected() && !isZooming) this.Shape.setScreenStroke(this._getSelectedStroke())
    this.Shape.HandleZoomEvent(zoom, isZooming)
    this._hoverShape?.HandleZoomEvent(zoom, isZooming)
  }

  override getNeighbours(): KroMapDataObject[] {
    return this._dataLayer.getMap().getNavigableAreas()
  }

  override destroy(): void {
    this.setDrilled(false)
    super.destroy()
  }
}
KroObj.createSubclass(KroMapDataArea, KroMapDataObject, 'KroMapDataArea')

const DRILLED_STROKE = new KroSolidStroke(
  KroMapDataArea._DEFAULT_DISCLOSED_STROKE_COLOR,
  1,
  KroMapDataArea._DEFAULT_DISCLOSED_STROKE_WIDTH,
)

/** Reads the styles, with defaults for what they do not define. Colours that are given by name are ignored. */
export function readAreaStates(selectStyle?: KroCSSStyle, hoverStyle?: KroCSSStyle): AreaStates {
  const own = KroMapDataArea
  const shadowColor = readColor(selectStyle, 'shadow-color')
  return {
    selected: readStroke(selectStyle, own._DEFAULT_SELECTED_STROKE_COLOR, own._DEFAULT_SELECTED_STROKE_WIDTH),
    hovered: readStroke(hoverStyle, own._DEFAULT_HOVER_STROKE_COLOR, own._DEFAULT_HOVER_STROKE_WIDTH),
    shadow: new KroShadow(
      shadowColor ? KroColorUtils.setAlpha(shadowColor, 0.5) : own._DEFAULT_SHADOW_COLOR,
      5,
      5,
      5,
    ),
  }
}

function readStroke(style: KroCSSStyle | undefined, color: string, width: number): KroSolidStroke {
  const ownWidth = Number.parseFloat(style?.getStyle('border-width') ?? '')
  return new KroSolidStroke(readColor(style, 'border-color') ?? color, 1, ownWidth >= 0 ? ownWidth : width)
}

/** Returns the colour without its alpha. */
function readColor(style: KroCSSStyle | undefined, name: string): string | undefined {
  const color = style?.getStyle(name)
  return color && KroColorUtils.isColor(color) ? KroColorUtils.getRGB(color) : undefined
}
