import {
  type GradientBounds,
  KroAgent,
  KroAnimator,
  KroAnimFadeIn,
  type KroBaseComponentEvent,
  KroCategoryRolloverEvent,
  KroCategoryRolloverHandler,
  KroContainer,
  type KroContext,
  KroCustomAnimation,
  KroDataAnimationHandler,
  type KroEventManager,
  KroHideShowCategoryEvent,
  KroHideShowCategoryHandler,
  KroObj,
  KroPaintBox,
  KroParallelPlayable,
  type KroPlayable,
  KroPoint,
  KroRectangle,
  KroShadow,
  KroSvgContext,
} from '#toolkit'
import { KroSliceLabelLayout } from './label-layout.ts'
import { type KroPieInfo, LabelPosition, LabelType } from './pie-info.ts'
import { layoutSlices, orderForRendering } from './pie-layout.ts'
import { KroPieSlice } from './slice.ts'
import type { KroSliceInfo } from './slice-info.ts'

/** How far slices can be pulled out, as a fraction of the smaller side of the frame. */
const LARGEST_EXPLODE = 0.047

/**
 * Draws one pie. Its creator sets its appearance and position, adds the slices clockwise from the top, and calls
 * `render`. The surfaces of the slices are in a container of their own, below the labels.
 */
export class KroPieChart extends KroContainer {
  static readonly LABEL_POS_UNSPEC = LabelPosition.UNSPEC
  static readonly LABEL_POS_NONE = LabelPosition.NONE
  static readonly LABEL_POS_INSIDE = LabelPosition.INSIDE
  static readonly LABEL_POS_OUTSIDE = LabelPosition.OUTSIDE
  static readonly LABEL_POS_OUTSIDE_FEELERS = LabelPosition.OUTSIDE_FEELERS

  static readonly LABEL_TYPE_UNSPEC = LabelType.UNSPEC
  static readonly LABEL_TYPE_PERCENT = LabelType.PERCENT
  static readonly LABEL_TYPE_VALUE = LabelType.VALUE
  static readonly LABEL_TYPE_TEXT = LabelType.TEXT
  static readonly LABEL_TYPE_TEXT_PERCENT = LabelType.TEXT_PERCENT
  static readonly LABEL_TYPE_TEXT_VALUE = LabelType.TEXT_VALUE
  static readonly LABEL_TYPE_CUSTOM = LabelType.CUSTOM

  static readonly EXPLODE = 0
  static readonly UNITE = 1

  declare _eventManager: KroEventManager
  declare _anchorOffset: number
  declare _depth: number
  declare _xRadius: number
  declare _yRadius: number
  declare _center: KroPoint
  declare _pieInfo: KroPieInfo
  declare _frame: KroRectangle
  declare _slices: KroPieSlice[]
  declare _is3D: boolean
  /** Whether a slice is pulled out, added or removed, which reveals the sides of its neighbours. */
  declare _isOpen: boolean
  declare _shapesContainer: KroContainer
  declare _paints: KroPaintBox

  constructor(context?: KroContext, eventManager?: KroEventManager) {
    super()
    if (new.target === KroPieChart) this.Init(context!, eventManager)
  }

  override Init(context: KroContext, eventManager?: any): void {
    super.Init(context)
    this._eventManager = eventManager
    this._anchorOffset = 90
    this._depth = 0
    this._xRadius = 0
    this._yRadius = 0
    this._center = new KroPoint()
    this._frame = new KroRectangle()
    this._slices = []
    this._is3D = false
    this._isOpen = false
    this._paints = new KroPaintBox()
  }

  getPieInfo(): KroPieInfo {
    return this._pieInfo
  }

  setPieInfo(pieInfo: KroPieInfo): void {
    this._pieInfo = pieInfo
  }

  is3D(): boolean {
    return this._is3D
  }

  set3D(is3D: boolean): void {
    this._is3D = is3D
  }

  /** The thickness of a solid pie. */
  getDepth(): number {
    return this._depth
  }

  setDepth(depth: number): void {
    this._depth = depth
  }

  /** The angle at which the first slice begins. */
  setAnchorOffset(degrees: number): void {
    this._anchorOffset = degrees
  }

  /** Called before the first slice is added. The frame is the room for the pie with its labels. */
  setPosition(center: KroPoint, xRadius: number, yRadius: number, { x, y, w, h }: KroRectangle): void {
    this._center = center
    this._xRadius = xRadius
    this._yRadius = yRadius
    this._frame = new KroRectangle(x, y, w, h)
  }

  getCenter(): KroPoint {
    return this._center
  }

  getRadiusX(): number {
    return this._xRadius
  }

  getRadiusY(): number {
    return this._yRadius
  }

  __getFrame(): KroRectangle {
    return this._frame
  }

  __getEventManager(): KroEventManager {
    return this._eventManager
  }

  addSliceInfo(sliceInfo: KroSliceInfo): KroPieSlice {
    const slice = this.CreateSlice(sliceInfo)
    this._slices.push(slice)
    return slice
  }

  /** Can be overridden to create slices of another class. */
  CreateSlice(sliceInfo: KroSliceInfo): KroPieSlice {
    return new KroPieSlice(this, sliceInfo)
  }

  /** Returns the list itself, not a copy. */
  __getSlices(): KroPieSlice[] {
    return this._slices
  }

  /** Inserts at the front if no slice has the id. */
  insertSliceAfter(id: unknown, sliceInfo: KroSliceInfo): KroPieSlice {
    const slice = this.CreateSlice(sliceInfo)
    const index = this._slices.findIndex(other => other.getId() === id)
    this._slices.splice(index + 1, 0, slice)
    return slice
  }

  removeSlice(slice: KroPieSlice): void {
    const index = this._slices.indexOf(slice)
    if (index >= 0) this._slices.splice(index, 1)
  }

  /** How far a slice can be pulled out. */
  __calcMaxExplodeDistance(): number {
    return Math.max(0, LARGEST_EXPLODE * Math.min(this._frame.w, this._frame.h))
  }

  /** Draws the slices in their current state, replacing the previous drawing. */
  render(): void {
    const context = this.getContext()
    const slices = this._slices
    const former = this._getChildren()?.slice() ?? []
    this._paints.startDrawing()
    this._isOpen = slices.some(slice => slice.getExplode() > 0 || slice.getRadii()[0] !== this._xRadius)
    const places = layoutSlices(
      slices.map(slice => slice.getSize()),
      this._anchorOffset,
    )
    slices.forEach((slice, index) => {
      slice.setAngles(places[index]!.start, places[index]!.extent)
      slice.preRender()
    })
    KroSliceLabelLayout.layoutLabelsAndFeelers(this)
    this._shapesContainer = new KroContainer(context)
    for (const index of orderForRendering(places)) slices[index]!.render(this._shapesContainer)
    this.addChild(this._shapesContainer)
    for (const slice of slices) {
      const label = slice.getSliceLabel()
      this.addChild(label)
      this._eventManager.associate(label, slice)
      // Taps on a slice that is leaving are ignored.
      if (slice._isLeaving) for (const part of slice.getDisplayables()) part.setMouseEnabled(false)
    }
    if (!this._is3D && this._pieInfo.hasVisualEffects() && !this.isInWebkitSvg()) {
      this._shapesContainer.addDrawEffect(createShadow())
    }
    // Only now, as the new drawing has taken over the paints.
    for (const child of former) child.discard()
    for (const slice of slices) if (slice.isSelected()) slice.setSelected(true)
  }

  /** Returns the bounds that all gradients share, so that the pie is lit as a whole. */
  getGradientBounds(drop = 0): GradientBounds {
    const { x, y } = this._center
    return [
      Math.floor(x - this._xRadius),
      Math.floor(y - this._yRadius) + drop,
      Math.ceil(2 * this._xRadius),
      Math.ceil(2 * this._yRadius),
    ]
  }

  /** WebKit draws SVG shadows slowly, and blurs shapes that are not on whole pixels. */
  isInWebkitSvg(): boolean {
    return this.getContext() instanceof KroSvgContext && KroAgent.getAgent().isWebkit()
  }

  /**
   * Animates from the old pie to this one. The slices start as they were there, and each step renders the pie again.
   */
  animateUpdate(handler: KroDataAnimationHandler, old: KroPieChart): void {
    const context = this.getContext()
    const slices = new KroDataAnimationHandler(context, this)
    slices.constructAnimation(old.__getSlices(), this._slices.slice())
    if (!slices.getNumPlayables()) return
    const drawing = new KroCustomAnimation(context, this, this._pieInfo.getAnimationDuration())
    drawing.getAnimator().setOnStep(this.render, this)
    // In this order, so that each step draws its own values.
    handler.add(new KroParallelPlayable(context, slices.getAnimation(), drawing))
    this.render()
  }

  /** Fades in the labels. The slices are visible from the start. */
  animateDisplay(): KroPlayable {
    const labels = this._slices.map(slice => slice.getSliceLabel())
    for (const label of labels) label?.setAlpha(0)
    return new KroAnimFadeIn(this.getContext(), labels, this._pieInfo.getAnimationDuration())
  }

  explodeAll(): void {
    this.animateExplode(KroPieChart.EXPLODE, -1)
  }

  uniteAll(): void {
    this.animateExplode(KroPieChart.UNITE, -1)
  }

  isPieAllExploded(): boolean {
    return this._slices.every(slice => slice.getExplode() !== 0)
  }

  isPieAllUnited(): boolean {
    return this._slices.every(slice => slice.getExplode() <= 0)
  }

  animateSingleSliceExplode(operation: ExplodeOperation, id: unknown): void {
    const index = this._slices.findIndex(slice => slice.getId() === id)
    if (index >= 0) this.animateExplode(operation, index)
  }

  /** Moves the slice at the index, if single slices may be moved, or all slices if the index is -1. */
  animateExplode(operation: ExplodeOperation, index: number): void {
    const isSingleMovable = this._pieInfo.isSliceInteractive()
    const slices = index === -1 ? this._slices : isSingleMovable ? this._slices.slice(index, index + 1) : []
    const target = operation === KroPieChart.EXPLODE ? this.__calcMaxExplodeDistance() : 0
    // Movement in whole pixels would be visible in a slower animation.
    const animator = new KroAnimator(this.getContext(), this.isInWebkitSvg() ? 1 : 2)
    for (const slice of slices) {
      animator.addProp(KroAnimator.TYPE_NUMBER, slice, slice.getExplode, slice.explodeSlice, target)
    }
    animator.play()
  }

  processEvent(event: KroBaseComponentEvent): void {
    if (event instanceof KroHideShowCategoryEvent)
      KroHideShowCategoryHandler.processEvent(event, this._slices)
    if (event instanceof KroCategoryRolloverEvent)
      KroCategoryRolloverHandler.processEvent(event, this._slices)
  }

  /**
   * Moves the shapes above the slice below it, instead of moving the slice: the browser fires no click on an element
   * that has been moved between press and release.
   */
  bringToFrontOfSelection(slice: KroPieSlice): void {
    const shapes = this._shapesContainer._getChildren()!
    const [first, ...more] = slice.getTopShapes()
    let place = shapes.indexOf(first!)
    for (const shape of shapes.slice(place + 1 + more.length))
      this._shapesContainer.addChildAt(shape, place++)
  }

  /** Brings the slices that are still selected to the front again. */
  pushToBackOfSelection(): void {
    for (const slice of this._slices) if (slice.isSelected()) this.bringToFrontOfSelection(slice)
  }

  // For test automation, which reads slices and acts like a user.

  getSliceColor(index: number): string | undefined {
    return this._slices[index]?.getSliceInfo().getFillColor()
  }

  getSliceText(index: number): string | undefined {
    return this._slices[index]?.getSliceLabel()?.getText()
  }

  getSliceTooltip(index: number): string | undefined {
    return this._slices[index]?.getSliceInfo().getTooltip()
  }

  __dispatchTestEvent(type: string, index: number): void {
    this._slices[index]?.getTopShapes()[0]?.dispatchDisplayableEvent(type)
  }
}
KroObj.createSubclass(KroPieChart, KroContainer, 'KroPieChart')

type ExplodeOperation = typeof KroPieChart.EXPLODE | typeof KroPieChart.UNITE

function createShadow(): KroShadow {
  return new KroShadow('rgba(78,87,101,0.45)', 4, 7, 7, 54, 2, 3)
}
