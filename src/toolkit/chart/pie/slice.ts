import {
  type AnimatableObject,
  KroAnimator,
  type KroContainer,
  KroCustomAnimation,
  type KroDataAnimationHandler,
  type KroDisplayable,
  KroLine,
  KroMath,
  KroObj,
  KroSelectionEffectUtils,
  type KroShape,
  KroSolidStroke,
  type KroTextArea,
  type LogicalObject,
} from '#toolkit'
import type { Id } from '../data/chart-data.ts'
import type { KroPieChart } from './pie-chart.ts'
import { KroPieRenderUtils } from './render-utils.ts'
import type { KroSliceInfo } from './slice-info.ts'
import { createSurfaces, type SelectableSurface, type SliceSurfaces } from './slice-surfaces.ts'

interface Point {
  x: number
  y: number
}

/** Draws a slice as described by its record, and is the logical object of all its shapes. */
export class KroPieSlice extends KroObj implements LogicalObject, AnimatableObject {
  declare _pieChart: KroPieChart
  declare _sliceInfo: KroSliceInfo
  /** In degrees, anticlockwise from the right. */
  declare _angleStart: number
  declare _angleExtent: number
  /** The radii of the pie, except while the slice is being added or removed. */
  declare _radiusX: number
  declare _radiusY: number
  declare _explodeOffset: Point
  /** The value that determines the angle. During an animation it differs from the value in the data. */
  declare _size: number
  declare _surfaces: SliceSurfaces | undefined
  declare _sliceLabel: KroTextArea | undefined
  /** The full text of the label. */
  declare _labelText: string | undefined
  /** From the edge of the pie to the label. */
  declare _feelerEnds: [start: Point, end: Point] | undefined
  declare _feeler: KroLine | undefined
  declare _selected: boolean
  declare _selecting: boolean
  /** Whether the new data lack the slice, so that it is shown only until the animation ends. */
  declare _isLeaving: boolean

  constructor(pieChart: KroPieChart, sliceInfo: KroSliceInfo) {
    super()
    this._pieChart = pieChart
    this._sliceInfo = sliceInfo
    this._angleStart = 0
    this._angleExtent = 0
    this._size = sliceInfo.getValue() ?? 0
    this._radiusX = pieChart.getRadiusX()
    this._radiusY = pieChart.getRadiusY()
    this._explodeOffset = { x: 0, y: 0 }
    this._selected = false
    this._selecting = false
    this._isLeaving = false
  }

  getPieChart(): KroPieChart {
    return this._pieChart
  }

  getSliceInfo(): KroSliceInfo {
    return this._sliceInfo
  }

  getAngleStart(): number {
    return this._angleStart
  }

  getAngleExtent(): number {
    return this._angleExtent
  }

  setAngles(start: number, extent: number): void {
    this._angleStart = start
    this._angleExtent = extent
  }

  getMidAngle(): number {
    return this._angleStart + this._angleExtent / 2
  }

  getRadii(): [x: number, y: number] {
    return [this._radiusX, this._radiusY]
  }

  getSize(): number {
    return this._size
  }

  getExplode(): number {
    return this._sliceInfo.getExplode()
  }

  getExplodeOffset(): Point {
    return this._explodeOffset
  }

  getSliceLabel(): KroTextArea | undefined {
    return this._sliceLabel
  }

  setSliceLabel(label: KroTextArea, wholeText: string): void {
    this._sliceLabel = label
    this._labelText = wholeText
  }

  /** Whether a box centred at the point fits on the top of the slice. */
  hasRoomFor(x: number, y: number, width: number, height: number): boolean {
    const center = this._pieChart.getCenter()
    const offset = this._explodeOffset
    return [-0.5, 0.5].every(right =>
      [-0.5, 0.5].every(down => {
        const across = (x + right * width - center.x - offset.x) / this._radiusX
        const up = (center.y + offset.y - y - down * height) / this._radiusY
        const angle = KroMath.radsToDegrees(Math.atan2(up, across)) - this._angleStart
        return Math.hypot(across, up) <= 1 && ((angle % 360) + 360) % 360 <= this._angleExtent
      }),
    )
  }

  setOutsideFeelerPoints(start: Point, end: Point): void {
    this._feelerEnds = [start, end]
  }

  /** Returns the top and its bright edge, which are next to each other in drawing order. */
  getTopShapes(): KroShape[] {
    return this._surfaces ? [this._surfaces.top, ...this._surfaces.rim] : []
  }

  /** Creates the surfaces and resets everything else of the previous drawing. */
  preRender(): void {
    this._sliceLabel = undefined
    this._feelerEnds = undefined
    this._feeler = undefined
    this._explodeOffset = this._computeExplodeOffset()
    this._surfaces = createSurfaces(this)
  }

  /** Adds the shapes in drawing order. The top hides the start of the feeler. */
  render(container: KroContainer): void {
    const { top, walls, rim } = this._surfaces!
    for (const wall of walls) container.addChild(wall)
    this._feeler = this._createFeeler()
    container.addChild(this._feeler)
    container.addChild(top)
    for (const arc of rim) container.addChild(arc)
  }

  _createFeeler(): KroLine | undefined {
    if (!this._feelerEnds) return undefined
    const [start, end] = this._feelerEnds
    const { x, y } = this._explodeOffset
    const feeler = new KroLine(this._pieChart.getContext(), start.x + x, start.y + y, end.x, end.y)
    const { _paints } = this._pieChart
    const color = this._pieChart.getPieInfo().getFeelerColor()
    feeler.setStroke(_paints.get('feeler', () => new KroSolidStroke(color)))
    return feeler
  }

  /**
   * Pulls the slice out by a number of pixels, at most as far as the pie allows. Its label stays, unless the pie has to
   * be rendered again because it had no sides yet.
   */
  explodeSlice(explode: number): void {
    this._sliceInfo.setExplode(explode)
    if (explode > 0 && this._pieChart.is3D() && !this._pieChart._isOpen) {
      this._pieChart.render()
      return
    }
    this._explodeOffset = this._computeExplodeOffset()
    for (const shape of this._getSurfaceShapes()) this.moveOut(shape)
    if (!this._feeler) return
    const [start] = this._feelerEnds!
    this._feeler.setX1(start.x + this._explodeOffset.x)
    this._feeler.setY1(start.y + this._explodeOffset.y)
  }

  /** Moves a shape by the distance that the slice is pulled out. */
  moveOut(shape: KroShape): void {
    const { x, y } = this._explodeOffset
    if (shape.getTranslateX() !== x) shape.setTranslateX(x)
    if (shape.getTranslateY() !== y) shape.setTranslateY(y)
  }

  _computeExplodeOffset(): Point {
    const pie = this._pieChart
    const distance = Math.min(this.getExplode(), pie.__calcMaxExplodeDistance())
    if (!distance) return { x: 0, y: 0 }
    const tilt = pie.getRadiusY() / pie.getRadiusX() || 1
    const { x, y } = KroPieRenderUtils.reflectAngleOverYAxis(
      this.getMidAngle(),
      0,
      0,
      distance,
      distance * tilt,
    )
    return pie.isInWebkitSvg() ? { x: Math.round(x), y: Math.round(y) } : { x, y }
  }

  /** Returns what is animated when the data change: the size and the radii. */
  GetAnimationParams(): number[] {
    return [this._size, this._radiusX, this._radiusY]
  }

  SetAnimationParams([size, radiusX, radiusY]: number[]): void {
    this._size = size!
    this._radiusX = radiusX!
    this._radiusY = radiusY!
  }

  animateUpdate(handler: KroDataAnimationHandler, old: KroPieSlice): void {
    this._animateFrom(old.GetAnimationParams(), handler)
  }

  animateInsert(handler: KroDataAnimationHandler): void {
    this._animateFrom([0, 0, 0], handler)
  }

  /** Continues in the new pie, after the slice that it followed in the old one, until it has disappeared. */
  animateDelete(handler: KroDataAnimationHandler, newPie: KroPieChart): void {
    const former = this._pieChart.__getSlices()
    const slice = newPie.insertSliceAfter(former[former.indexOf(this) - 1]?.getId(), this._sliceInfo)
    slice._isLeaving = true
    slice.SetAnimationParams(this.GetAnimationParams())
    const animation = slice._animateTo([0, 0, 0])
    animation.setOnEnd(slice._removeDeletedSlice, slice)
    handler.add(animation)
  }

  _animateFrom(start: number[], handler: KroDataAnimationHandler): void {
    const end = this.GetAnimationParams()
    if (start.every((value, index) => value === end[index])) return
    handler.add(this._animateTo(end))
    this.SetAnimationParams(start)
  }

  _animateTo(params: number[]): KroCustomAnimation {
    const duration = this._pieChart.getPieInfo().getAnimationDuration()
    const animation = new KroCustomAnimation(this._pieChart.getContext(), undefined, duration)
    const { GetAnimationParams, SetAnimationParams } = this
    const animator = animation.getAnimator()
    animator.addProp(KroAnimator.TYPE_NUMBER_ARRAY, this, GetAnimationParams, SetAnimationParams, params)
    return animation
  }

  /** Keeps a slice whose animation was stopped halfway, so that the next change continues from there. */
  _removeDeletedSlice(): void {
    if (!this._size) this._pieChart.removeSlice(this)
  }

  _getSelectableShapes(): SelectableSurface[] {
    return this._surfaces ? [this._surfaces.top, ...this._surfaces.walls] : []
  }

  _getSurfaceShapes(): KroShape[] {
    return [...this._getSelectableShapes(), ...(this._surfaces?.rim ?? [])]
  }

  getDisplayables(): KroDisplayable[] {
    return [...this._getSurfaceShapes(), this._sliceLabel, this._feeler].filter(part => !!part)
  }

  getId(): Id | undefined {
    return this._sliceInfo.getId()
  }

  getCategories(): unknown[] {
    return [this.getId()]
  }

  getAction(): string | undefined {
    return this._sliceInfo.getAction()
  }

  getContextMenuId(): string | undefined {
    return this._sliceInfo.getContextMenuId()
  }

  /** Returns the full text for a label that is cut or shortened, otherwise the tooltip of the slice. */
  getDatatip(target?: KroDisplayable): string | undefined {
    const label = this._sliceLabel
    const isWhole = !label || (!label.isTruncated() && label.getText() === this._labelText)
    return !isWhole && target === label ? this._labelText : this._sliceInfo.getTooltip()
  }

  getDatatipColor(): string | undefined {
    return this._sliceInfo.getFillColor()
  }

  /** Always true, as selecting has no effect in a chart without a selection handler. */
  isSelectable(): boolean {
    return true
  }

  isSelected(): boolean {
    return this._selected
  }

  setSelected(isSelected: boolean): void {
    this._selected = isSelected
    this._changeState(isSelected, shape => shape.setSelected(isSelected))
  }

  showHoverEffect(): void {
    this._selecting = true
    this._changeState(true, shape => shape.showHoverEffect())
  }

  hideHoverEffect(): void {
    this._selecting = false
    this._changeState(false, shape => shape.hideHoverEffect())
  }

  /** Keeps hovered and selected slices in front. */
  _changeState(isInFront: boolean, change: (shape: SelectableSurface) => void): void {
    if (isInFront) this._pieChart.bringToFrontOfSelection(this)
    else if (!this._selected && !this._selecting) this._pieChart.pushToBackOfSelection()
    for (const shape of this._getSelectableShapes()) {
      shape.setCursor(KroSelectionEffectUtils.getSelectingCursor())
      change(shape)
    }
  }
}
KroObj.createSubclass(KroPieSlice, KroObj, 'KroPieSlice')
