import {
  KroAnimator,
  KroContainer,
  type KroContext,
  KroMatrix,
  KroObj,
  KroPanEvent,
  KroPlayable,
  KroPoint,
  KroRect,
  KroRectangle,
  KroSolidFill,
  KroZoomEvent,
} from '#toolkit'

/** The margin on each side of fitted content, in pixels. */
const ZOOM_TO_FIT_PADDING = 20

/** Null means no limit. */
type Limit = number | null

/**
 * Moves and zooms its content pane by means of a matrix. Listeners are called before and after each step. With an
 * animator, the step is animated, and further steps with the same animator build on it.
 */
export abstract class PanZoomPane extends KroContainer {
  declare _ww: number
  declare _hh: number
  /** Invisible, but receives input where nothing is drawn. */
  declare _backgroundPane: KroRect
  declare _contentPane: KroContainer
  declare _minZoom: Limit
  declare _maxZoom: Limit
  declare _ground: KroRectangle | undefined
  declare _bPanningEnabled: boolean
  declare _bZoomingEnabled: boolean
  /** The animator of the last step. */
  declare _animator: KroAnimator | undefined

  override Init(context: KroContext, width = 0, height = 0): void {
    super.Init(context)
    this._ww = width
    this._hh = height
    this._minZoom = 0.1
    this._maxZoom = 1
    this._bPanningEnabled = true
    this._bZoomingEnabled = true
    this._backgroundPane = new KroRect(context, 0, 0, width, height)
    this._backgroundPane.setFill(new KroSolidFill('white', 0))
    this.addChild(this._backgroundPane)
    this._contentPane = new KroContainer(context)
    this._contentPane.setMatrix(new KroMatrix(context))
    this.addChild(this._contentPane)
  }

  setSize(width: number, height: number): void {
    this._ww = width
    this._hh = height
    this._backgroundPane.setWidth(width)
    this._backgroundPane.setHeight(height)
  }

  getContentPane(): KroContainer {
    return this._contentPane
  }

  getZoom(): number {
    return this._contentPane.getMatrix().getA()
  }

  getPanX(): number {
    return this._contentPane.getMatrix().getTx()
  }

  getPanY(): number {
    return this._contentPane.getMatrix().getTy()
  }

  /** Returns the visible part of the content. */
  getViewport(): KroRectangle {
    const zoom = this.getZoom()
    return new KroRectangle(-this.getPanX() / zoom, -this.getPanY() / zoom, this._ww / zoom, this._hh / zoom)
  }

  isPanningEnabled(): boolean {
    return this._bPanningEnabled
  }

  setPanningEnabled(isEnabled: boolean): void {
    this._bPanningEnabled = isEnabled
  }

  isZoomingEnabled(): boolean {
    return this._bZoomingEnabled
  }

  setZoomingEnabled(isEnabled: boolean): void {
    this._bZoomingEnabled = isEnabled
  }

  setMinZoom(zoom: Limit): void {
    this._minZoom = zoom
  }

  setMaxZoom(zoom: Limit): void {
    this._maxZoom = zoom && zoom < 0 ? 1 : zoom
  }

  /** Sets the region that cannot be moved out of view: the centre of the pane always stays on it. */
  setGround(ground: KroRectangle | undefined): void {
    this._ground = ground
  }

  _stayOnGround(matrix: KroMatrix): void {
    if (!this._ground) return
    const { x, y, w, h } = this._ground
    const [zoom, panX, panY] = [matrix.getA(), matrix.getTx(), matrix.getTy()]
    const keep = (pan: number, middle: number, from: number, to: number) =>
      Math.min(Math.max(pan, middle - to * zoom), middle - from * zoom)
    matrix.translate(keep(panX, this._ww / 2, x, x + w) - panX, keep(panY, this._hh / 2, y, y + h) - panY)
  }

  ConstrainZoom(zoom: number): number {
    const raised = this._minZoom ? Math.max(zoom, this._minZoom) : zoom
    return this._maxZoom ? Math.min(raised, this._maxZoom) : raised
  }

  /** Zooms for which this returns the same number are considered equal. */
  static RoundFloatForCompare(zoom: number): number {
    return Math.round(zoom * 100000)
  }

  panBy(dx: number, dy: number, animator?: KroAnimator): void {
    if (!this._bPanningEnabled) return
    this._takeOver(animator)
    const matrix = this._getTarget(animator)
    const [x, y] = [matrix.getTx(), matrix.getTy()]
    matrix.translate(dx, dy)
    this._stayOnGround(matrix)
    const fire = (subType: string) =>
      this.FireListener(new KroPanEvent(subType, matrix.getTx(), matrix.getTy(), x, y, animator))
    fire(KroPanEvent.SUBTYPE_PANNING)
    this._moveTo(matrix, animator, () => fire(KroPanEvent.SUBTYPE_PANNED))
  }

  panTo(x: number, y: number, animator?: KroAnimator): void {
    const matrix = this._getTarget(animator)
    this.panBy(x - matrix.getTx(), y - matrix.getTy(), animator)
  }

  /** Zooms about the given point, or else about the centre. */
  zoomBy(factor: number, x = this._ww / 2, y = this._hh / 2, animator?: KroAnimator): void {
    if (!this._bZoomingEnabled) return
    this._takeOver(animator)
    const matrix = this._getTarget(animator)
    const oldZoom = matrix.getA()
    const newZoom = this.ConstrainZoom(oldZoom * factor)
    const { RoundFloatForCompare } = PanZoomPane
    if (RoundFloatForCompare(newZoom) === RoundFloatForCompare(oldZoom)) return
    const fire = (subType: string, zoom: number) =>
      this.FireListener(new KroZoomEvent(subType, zoom, oldZoom, animator, undefined, new KroPoint(x, y)))
    fire(KroZoomEvent.SUBTYPE_ZOOMING, newZoom)
    matrix.translate(-x, -y)
    matrix.scale(newZoom / oldZoom, newZoom / oldZoom)
    matrix.translate(x, y)
    this._stayOnGround(matrix)
    // The animation may have been stopped before its end.
    this._moveTo(matrix, animator, () => fire(KroZoomEvent.SUBTYPE_ZOOMED, this.getZoom()))
  }

  zoomTo(zoom: number, x?: number, y?: number, animator?: KroAnimator): void {
    this.zoomBy(zoom / this._getTarget(animator).getA(), x, y, animator)
  }

  getZoomToFitPadding(): number {
    return ZOOM_TO_FIT_PADDING
  }

  /** Fits the bounds, or else all content, into the pane and centres them, even if the user may not move it. */
  zoomToFit(animator?: KroAnimator, bounds = this._ground ?? this._contentPane.getDimensions()): void {
    const { x, y, w, h } = bounds
    const padding = 2 * ZOOM_TO_FIT_PADDING
    const zoom = this.ConstrainZoom(Math.min((this._ww - padding) / w, (this._hh - padding) / h))
    // A pane without a size cannot show anything, and without limits, a single point would be enlarged infinitely.
    if (!(zoom > 0 && zoom < Number.POSITIVE_INFINITY)) return

    const { _bPanningEnabled, _bZoomingEnabled } = this
    Object.assign(this, { _bPanningEnabled: true, _bZoomingEnabled: true })
    try {
      this.FireListener(
        new KroZoomEvent(KroZoomEvent.SUBTYPE_ZOOM_TO_FIT, undefined, undefined, animator, bounds),
      )
      this.zoomTo(zoom, 0, 0, animator)
      this.panTo(this._ww / 2 - (x + w / 2) * zoom, this._hh / 2 - (y + h / 2) * zoom, animator)
    } finally {
      Object.assign(this, { _bPanningEnabled, _bZoomingEnabled })
    }
  }

  /** Returns a copy of the matrix that the content will have when the animation has ended. */
  _getTarget(animator: KroAnimator | undefined): KroMatrix {
    const { _contentPane } = this
    const target = animator?.getDestVal(_contentPane, _contentPane.getMatrix) as KroMatrix | undefined
    return (target ?? _contentPane.getMatrix()).clone()
  }

  /** Stops the animation of an earlier step at its current position, unless it has the same animator. */
  _takeOver(animator: KroAnimator | undefined): void {
    const former = this._animator
    if (former === animator) return
    this._animator = animator
    former?.stop()
  }

  _moveTo(matrix: KroMatrix, animator: KroAnimator | undefined, onEnd: () => void): void {
    const { _contentPane } = this
    if (!animator) {
      _contentPane.setMatrix(matrix)
      onEnd()
      return
    }
    const { getMatrix, setMatrix } = _contentPane
    animator.addProp(KroAnimator.TYPE_MATRIX, _contentPane, getMatrix, setMatrix, matrix)
    KroPlayable.appendOnEnd(animator, onEnd)
  }
}
KroObj.createSubclass(PanZoomPane, KroContainer, 'PanZoomPane')
