import { KroCustomAnimation } from '../../animation/animation.ts'
import { KroAnimator } from '../../animation/animator.ts'
import { type KroPlayable, KroSequentialPlayable } from '../../animation/playable.ts'
import { KroAgent } from '../../browser/agent.ts'
import { KroObj } from '../../core/obj.ts'
import type { KroBaseDrawEffect } from '../../draw/effects.ts'
import { KroSolidFill } from '../../draw/fills.ts'
import type { KroSolidStroke } from '../../draw/strokes.ts'
import { type KroContainer, KroShape } from '../container.ts'
import type { KroContext } from '../context.ts'
import type { KroDisplayable } from '../displayable.ts'
import { KroDisplayableUtils } from '../displayable-utils.ts'
import type { PlatformMarker } from '../platform-types.ts'
import { KroSelectionEffectUtils, type Look, touchStroke } from '../selection.ts'
import { KroPath } from '../shapes.ts'
import { KroMarkerUtils } from './templates.ts'

/**
 * The code of a built-in shape, the id of a marker definition, or the URLs of images for the states normal, selected,
 * hovered, and hovered and selected.
 */
export type MarkerShape = number | string | string[]

export type MarkerArgs = [
  shape?: MarkerShape,
  x?: number,
  y?: number,
  w?: number,
  h?: number,
  id?: string,
  sx?: number,
  sy?: number,
  maintainAspect?: boolean,
]

/**
 * The symbol of a data point. It is laid out in its box once; after that, only its transform changes. Hover is shown by
 * a stroke and selection by glows. Without filters, and on touch devices, both are shown by strokes.
 */
export class KroMarker extends KroShape {
  static readonly NONE = -1
  static readonly CIRCLE = 0
  static readonly SQUARE = 1
  static readonly DIAMOND = 2
  static readonly TRIANGLE_UP = 3
  static readonly TRIANGLE_DOWN = 4
  static readonly PLUS = 5
  static readonly HUMAN = 6
  static readonly ROUNDED_RECTANGLE = 7
  /** The types of markers with a definition or with images. */
  static readonly CUSTOM = 8
  static readonly IMAGE = 9

  static readonly IMAGE_SOURCE = 0
  static readonly IMAGE_SOURCE_SELECTED = 1
  static readonly IMAGE_SOURCE_HOVER = 2
  static readonly IMAGE_SOURCE_HOVER_SELECTED = 3

  declare _impl: PlatformMarker

  declare _xx: number
  declare _yy: number
  /** The size before scaling. */
  declare _ww: number
  declare _hh: number
  declare _sx: number
  declare _sy: number
  declare _maintainAspect: boolean
  declare _imageStates: string[] | undefined

  declare _bSelectable: boolean
  declare _bSelected: boolean
  declare _bSelecting: boolean
  declare _selectionType: number
  declare _dataColor: string
  declare _underlayColor: string
  /** Created when the marker is first selected, in the colour of that moment. */
  declare _selectionEffects: KroBaseDrawEffect[] | undefined
  /** The stroke and fill that the marker had before it was hovered or selected. */
  declare _savedLook: Partial<Look>
  declare _selectingAnimator: KroPlayable | undefined
  declare _markerText: KroDisplayable | undefined

  constructor(context?: KroContext, ...args: MarkerArgs) {
    super()
    if (new.target === KroMarker) this.Init(context!, ...args)
  }

  override Init(context: KroContext, ...[shape, x, y, w, h, id, sx, sy, maintainAspect]: MarkerArgs): void {
    this._xx = x!
    this._yy = y!
    this._ww = w!
    this._hh = h!
    this._sx = sx || 1
    this._sy = sy || 1
    this._maintainAspect = maintainAspect === true
    const { type, template } = this._resolveShape(context, shape!)
    const elementType = template && (template instanceof KroPath ? 'path' : 'g')
    this._impl ??= context.getImplFactory().newMarker(type, id, elementType)
    super.Init(context)

    this._bSelectable = false
    this._bSelected = false
    this._bSelecting = false
    this._selectionType = KroSelectionEffectUtils.getSelectionType(context)
    this._dataColor = '#000000'
    this._underlayColor = '#000000'
    this._savedLook = {}

    const definition =
      type === KroMarker.HUMAN ? KroMarkerUtils.getBuiltinMarkerInfo(context, 'human') : template
    this._impl.setBounds(x!, y!, this.getScaledWidth(), this.getScaledHeight(), definition)
  }

  /** Returns the code for the name or short name of a built-in shape, or `NONE`. */
  static convertShapeString(text?: string): number {
    return SHAPE_CODES.get(text ?? '') ?? KroMarker.NONE
  }

  /** Also accepts codes as strings. */
  static isBuiltInShape(shape: unknown): shape is number | string {
    return (typeof shape === 'number' || typeof shape === 'string') && /^[0-7]$/.test(String(shape))
  }

  /** A shape that is neither built in nor defined becomes a square. */
  _resolveShape(context: KroContext, shape: MarkerShape): { type: number; template?: KroContainer } {
    if (Array.isArray(shape)) {
      const [normal = '', selected, hovered, hoveredAndSelected] = shape
      const selectedOrNormal = selected || normal
      this._imageStates = [
        normal,
        selectedOrNormal,
        hovered || normal,
        hoveredAndSelected || selectedOrNormal,
      ]
      return { type: KroMarker.IMAGE }
    }
    if (KroMarker.isBuiltInShape(shape)) return { type: Number(shape) }
    const template = KroMarkerUtils.getCustomMarkerInfo(context, String(shape))
    if (!template) return { type: KroMarker.SQUARE }
    if (!this._ww || !this._hh) {
      const box = KroDisplayableUtils._getDimForced(context, template)
      this._ww ||= box?.w ?? 0
      this._hh ||= box?.h ?? 0
    }
    return { type: KroMarker.CUSTOM, template }
  }

  getType(): number {
    return this._impl.getType()
  }

  getX(): number {
    return this._xx
  }

  getY(): number {
    return this._yy
  }

  getWidth(): number {
    return this._ww
  }

  getHeight(): number {
    return this._hh
  }

  getSx(): number {
    return this._sx
  }

  getSy(): number {
    return this._sy
  }

  getScaledWidth(): number {
    return this._ww * this._sx
  }

  getScaledHeight(): number {
    return this._hh * this._sy
  }

  /** The longer side. */
  getSize(): number {
    return Math.max(this.getScaledWidth(), this.getScaledHeight())
  }

  getMaintainAspect(): boolean {
    return this._maintainAspect
  }

  /** Returns the URL of the image for a state, if the marker has images. */
  GetMarkerImage(state: number): string | undefined {
    return this._imageStates?.[state]
  }

  isSelectable(): boolean {
    return this._bSelectable
  }

  setSelectable(isSelectable: boolean): void {
    this._bSelectable = isSelectable
    this.setCursor(isSelectable ? KroSelectionEffectUtils.getSelectingCursor() : undefined)
  }

  getSelectionType(): number {
    return this._selectionType
  }

  setSelectionType(type: number): void {
    this._selectionType = type
  }

  getDataColor(): string {
    return this._dataColor
  }

  /** Sets the colour that the looks of the states derive from. Takes effect at the next change of state. */
  setDataColor(color: string): void {
    this._dataColor = color
  }

  isHoverEffectShown(): boolean {
    return this._bSelecting
  }

  showHoverEffect(): void {
    this.SetSelectionMouseOver(true)
  }

  hideHoverEffect(): void {
    this.SetSelectionMouseOver(false)
  }

  SetSelectionMouseOver(isHovered: boolean): void {
    if (isHovered === this._bSelecting) return
    this._bSelecting = isHovered
    this.ApplySelectingState()
  }

  isSelected(): boolean {
    return this._bSelected
  }

  setSelected(isSelected: boolean): void {
    if (isSelected === this._bSelected) return
    this._bSelected = isSelected
    this.ApplySelectionState()
  }

  ApplySelectingState(): void {
    if (this.getType() === KroMarker.IMAGE) this._impl.UpdateMarkerImage()
    else this._applyStrokes()
  }

  ApplySelectionState(): void {
    if (this.getType() === KroMarker.IMAGE) this._impl.UpdateMarkerImage()
    else if (this._isSelectionGlowing()) this._applyGlows()
    else this._applyStrokes()
  }

  _isStrokeStyle(): boolean {
    return this._selectionType === KroSelectionEffectUtils.SEL_TYPE_STROKE_NO_FILTERS
  }

  _isSelectionGlowing(): boolean {
    return !this._isStrokeStyle() && !KroAgent.getAgent().isTouchDevice()
  }

  _applyGlows(): void {
    const color = this._impl.getUnderlay() ? this._underlayColor : this._dataColor
    this._selectionEffects ??= KroSelectionEffectUtils.createMarkerSelectionEffects(this._context, color)
    for (const effect of this._selectionEffects) {
      if (this._bSelected) KroSelectionEffectUtils.applyDrawEffect(this, effect)
      else this.removeDrawEffect(effect)
    }
  }

  /** Updates stroke and fill for the states that are not shown by glows. */
  _applyStrokes(): void {
    const isSelected = this._bSelected && !this._isSelectionGlowing()
    if (!this._bSelecting) this.StopSelectingAnimator()

    const isWhite = isSelected && this._isStrokeStyle()
    if (isWhite && !('fill' in this._savedLook)) {
      this._savedLook.fill = this.getFill()
      this.setFill(new KroSolidFill('#ffffff', 1))
    } else if (!isWhite && 'fill' in this._savedLook) {
      this.setFill(this._savedLook.fill)
      delete this._savedLook.fill
    }

    if (isSelected || this._bSelecting) {
      if (!('stroke' in this._savedLook)) this._savedLook.stroke = this.getStroke()
      this.setStroke(this._stateStroke(isSelected))
    } else if ('stroke' in this._savedLook) {
      this.setStroke(this._savedLook.stroke)
      delete this._savedLook.stroke
    }
    this._applyUnderlayStroke(isSelected || this._bSelecting)

    if (this._bSelecting && this._isStrokeStyle() && !this._selectingAnimator) this.StartAnimatingStroke()
  }

  _stateStroke(isSelected: boolean): KroSolidStroke {
    if (isSelected && !this._isStrokeStyle()) return touchStroke()
    const stroke = KroSelectionEffectUtils.createSelectingStroke(this._dataColor)
    if (isSelected) stroke.setColor(this._dataColor)
    return stroke
  }

  _applyUnderlayStroke(isShown: boolean): void {
    const underlay = this._impl.getUnderlay()
    if (!underlay) return
    const stroke = isShown ? KroSelectionEffectUtils.createSelectingStroke(this._underlayColor) : undefined
    if (this.getType() === KroMarker.HUMAN) stroke?.setWidth(stroke.getWidth() * this._impl.getDefaultScale())
    underlay.setStroke(stroke)
  }

  /** Makes the stroke of a hovered marker grow and shrink every two seconds. */
  StartAnimatingStroke(): void {
    const width = this.GetStrokeWidth()
    if (!this._bSelecting || !this.getStroke()) return
    const [swell, shrink] = [3 * width, width].map(destination => {
      const animation = new KroCustomAnimation(this._context, this, 1)
      animation
        .getAnimator()
        .addProp(KroAnimator.TYPE_NUMBER, this, this.GetStrokeWidth, this.SetStrokeWidth, destination)
      return animation
    })
    this._selectingAnimator = new KroSequentialPlayable(this._context, swell!, shrink!)
    this._selectingAnimator.setOnEnd(this.StartAnimatingStroke, this)
    this._selectingAnimator.play()
  }

  StopSelectingAnimator(): void {
    this._selectingAnimator?.stop()
    this._selectingAnimator = undefined
  }

  GetStrokeWidth(): number {
    return this.getStroke()?.getWidth() ?? 0
  }

  SetStrokeWidth(width: number): void {
    const stroke = this.getStroke()?.clone() as KroSolidStroke | undefined
    if (!stroke) return
    stroke.setWidth(width)
    this.setStroke(stroke)
  }

  /** Adds a larger shape beneath the marker. */
  setUnderlay(type: number, color: string, alpha: number): void {
    this._impl.setUnderlay(type, color, alpha)
    this._underlayColor = color
  }

  setUnderlayVisible(isVisible: boolean): void {
    this._impl.getUnderlay()?.setVisible(isVisible)
  }

  /** Outlines have the same width on markers of different scales. */
  override setHollow(color?: string): void {
    const scale = Math.min(Math.abs(this.getScaleX()), Math.abs(this.getScaleY())) || 1
    this._impl.setHollow(color, (this.GetStrokeWidth() || 1) / scale)
  }

  /** Links a text that follows the opacity and visibility of the marker. */
  setText(text: KroDisplayable | undefined): void {
    this._markerText = text
  }

  override setAlpha(alpha: number): void {
    super.setAlpha(alpha)
    this._markerText?.setAlpha(alpha)
  }

  override setVisible(isVisible: boolean): void {
    super.setVisible(isVisible)
    this._markerText?.setVisible(isVisible)
  }

  override destroy(): void {
    super.destroy()
    this.StopSelectingAnimator()
  }
}
KroObj.createSubclass(KroMarker, KroShape, 'KroMarker')

const SHAPE_CODES = new Map(
  [
    ['circle', 'c'],
    ['square', 's'],
    ['diamond', 'd'],
    ['triangleUp', 'tu'],
    ['triangleDown', 'td'],
    ['plus', 'p'],
    ['human', 'h'],
    ['roundedRectangle', 'rr'],
  ].flatMap((names, code) => names.map(name => [name, code] as const)),
)
