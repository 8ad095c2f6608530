import {
  type ComponentCallback,
  KroAnimator,
  type KroBaseComponentEvent,
  KroBlackBoxAnimationHandler,
  KroClipPath,
  type KroContext,
  type KroDisplayable,
  KroDragSource,
  KroEventDispatcher,
  KroHidePopupEvent,
  KroObj,
  type KroPanEvent,
  KroParallelPlayable,
  type KroPlayable,
  type KroRectangle,
  KroShowPopupEvent,
  type KroXmlNode,
  type KroZoomEvent,
} from '#toolkit'
import { KroThematicMapParser } from './document/parser.ts'
import { type DrillMode, readSettings } from './document/settings.ts'
import { MapDrawing } from './drawing.ts'
import { DragAndDropMap } from './interaction/drag-and-drop.ts'
import { KroMapDrillEvent } from './interaction/drill-event.ts'
import { KroThematicMapEventManager } from './interaction/event-manager.ts'
import { KroThematicMapKeyboardHandler } from './interaction/keyboard-handler.ts'
import { KroMapAreaLayer } from './layers/area-layer.ts'
import type { KroMapDataLayer } from './layers/data-layer.ts'
import { MapChange } from './layers/map-change.ts'
import type { KroMapDataArea } from './objects/data-area.ts'
import type { KroMapDataPoint } from './objects/data-point.ts'
import type { KroMapArea } from './objects/map-area.ts'
import { Placement, type Size } from './placement.ts'
import { newTransition } from './transitions.ts'

/** In seconds. */
const FIT_DURATION = 0.3
const FADE_DURATION = 1

/**
 * A map that is drawn from a document. If a new document differs only in its data, the drawing is kept: only what has
 * changed is updated, and the map does not move.
 */
export class KroThematicMap extends DragAndDropMap {
  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  declare _eventHandler: KroThematicMapEventManager
  /** The current document. */
  declare _root: KroXmlNode | undefined
  /** The drawing that is being replaced, until the new one has been rendered. */
  declare _former: MapDrawing | undefined
  declare _animation: KroPlayable | undefined
  declare _placement: Placement
  declare _clippedTo: string | undefined
  /** The id of the data layer that popup events refer to. */
  declare _eventClientId: string | undefined

  constructor(context?: KroContext, callback?: ComponentCallback | null, callbackObj?: unknown) {
    super()
    if (new.target === KroThematicMap) this.Init(context!, callback, callbackObj)
  }

  override Init(context: KroContext, callback?: ComponentCallback | null, callbackObj?: unknown): void {
    super.Init(context)
    this._placement = new Placement()
    this._callback = callback ?? undefined
    this._callbackObj = callbackObj
    this._eventHandler = new KroThematicMapEventManager(this)
    this._eventHandler.addListeners(this)
    this._eventHandler.setKeyboardHandler(new KroThematicMapKeyboardHandler(this, this._eventHandler))
    this._eventHandler.setDragSource(new KroDragSource(context))
  }

  getEventHandler(): KroThematicMapEventManager {
    return this._eventHandler
  }

  getDrillMode(): DrillMode | undefined {
    return this._drawing?.settings.drillMode
  }

  getDataLayers(): KroMapDataLayer[] {
    return this._drawing?.getDataLayers() ?? []
  }

  getNavigableAreas(): KroMapDataArea[] {
    return this.getDataLayers().flatMap(layer => layer.getAreaObjects().filter(obj => obj.isShown()))
  }

  /** Returns the markers and pictures. */
  getNavigableObjects(): KroMapDataPoint[] {
    return this.getDataLayers().flatMap(layer => layer.getDataObjects().filter(obj => obj.isShown()))
  }

  override LoadXmlInitial(_eventType: string, root: KroXmlNode): void {
    this.stopAnimation()
    const isNew = !this._drawing || !hasSameMap(this._root!, root)
    if (isNew) {
      this._former = this._drawing
      this._drawing = new MapDrawing(this.getContext(), readSettings(root))
    }
    const parser = new KroThematicMapParser(this, this._drawing, root)
    if (isNew) parser.ParseMapHierarchy()
    parser.ParseDataLayers(this._former)
    this._root = root
  }

  override InitComponentInternal(): void {
    super.InitComponentInternal()
    const { canPan, canZoom, backgroundColor } = this._drawing?.settings ?? {}
    this.getPanZoomCanvas().setPanningEnabled(canPan !== false)
    this.getPanZoomCanvas().setZoomingEnabled(canZoom !== false)
    this.setBackgroundColor(backgroundColor)
    const size = [this.GetWidth(), this.GetHeight()] as const
    if (size.join() === this._clippedTo) return
    const clipPath = new KroClipPath('thematicMapClipPath')
    clipPath.addRect(0, 0, ...size)
    this.setClipPath(clipPath)
    this._clippedTo = size.join()
  }

  override RenderComponentInternal(): void {
    super.RenderComponentInternal()
    const drawing = this._drawing
    const former = this._former
    this._former = undefined
    if (!drawing?.areaLayers.length) {
      former?.destroy()
      return
    }
    const canvas = this.getPanZoomCanvas()
    drawing.drilling.followData()
    this._update(drawing).end()
    const isNew = !drawing.content.getParent()
    if (isNew) canvas.getContentPane().addChild(drawing.content)
    this._placement.place(canvas, this._getSize(), drawing, former)
    // Before the map has been placed, the overlay would be in the corner.
    if (drawing.zoom && !drawing.overlay.getParent()) canvas.addChild(drawing.overlay)
    for (const layer of drawing.getDataLayers()) layer.selectMarked()
    if (isNew) this._playEntrance(drawing, former)
    else this._playReplacements(drawing)
    this._eventHandler.refreshTooltip()
  }

  _getSize(): Size {
    return { width: this.GetWidth(), height: this.GetHeight() }
  }

  /** Shows the parts that have been added. Those to be removed stay until the end of the returned change. */
  _update(drawing: MapDrawing): MapChange {
    const change = new MapChange(drawing)
    for (const layer of drawing.getLayers()) layer.render(change)
    return change
  }

  /** Animates the first drawing, or the change from the former drawing to a new one. */
  _playEntrance(drawing: MapDrawing, former: MapDrawing | undefined): void {
    const canvas = this.getPanZoomCanvas()
    const { settings, areaLayers } = drawing
    const [top] = areaLayers
    let name = settings.animationOnDisplay
    if (former) {
      const isNewMap = former.settings.mapName !== settings.mapName
      const isNewLayer = former.areaLayers[0]?.getLayerName() !== top!.getLayerName()
      name = isNewMap ? settings.animationOnMapChange : isNewLayer ? top!.getOptions().animation : undefined
      former.follow(canvas)
    }
    const animation = newTransition(canvas, this._getSize(), name, settings.animationDuration, [
      [[drawing.content], former && [former.content]],
      [[drawing.above], former && [former.above]],
    ])
    if (former) ignoreTaps([former.content, former.overlay])
    this._play(animation, () => former?.destroy())
  }

  /**
   * Animates data that replace others. Meanwhile, the areas beneath them are drawn too, so that the map has no holes.
   */
  _playReplacements(drawing: MapDrawing): void {
    const { replacements } = drawing
    if (!replacements.length) return
    drawing.replacements = []
    const setFilled = (isFilled: boolean) => {
      for (const layer of drawing.areaLayers) layer.setFilled(isFilled)
      this._update(drawing).end()
    }
    setFilled(true)
    const animations = replacements.map(({ former, layer, animation, duration }) => {
      const [scaled, unscaled] = [
        ['dataAreas', 'outlines'] as const,
        ['selection', 'points', 'labels'] as const,
      ]
      const leaving = [former.getContainers(...scaled), former.getContainers(...unscaled)] as const
      ignoreTaps(leaving.flat())
      return newTransition(this.getPanZoomCanvas(), this._getSize(), animation, duration, [
        [layer.getContainers(...scaled), leaving[0]],
        [layer.getContainers(...unscaled), leaving[1]],
      ])
    })
    this._play(new KroParallelPlayable(this.getContext(), animations), () => {
      for (const { former } of replacements) former.destroy()
      setFilled(false)
    })
  }

  /** Plays an animation, during which the map still handles input. Without an animation, calls `onEnd` at once. */
  _play(animation: KroPlayable | undefined, onEnd: () => void): void {
    if (!animation) {
      onEnd()
      return
    }
    this._animation = animation
    animation.setOnEnd(() => {
      this._animation = undefined
      onEnd()
    })
    animation.play()
  }

  /** Stops the animation and completes the change that it shows. */
  stopAnimation(): void {
    this._animation?.stop(true)
  }

  override HandleZoomEvent(event: KroZoomEvent): void {
    const subType = event.getSubType()
    if (subType === 'dragZoomEnd') this._drawing?.follow(this.getPanZoomCanvas())
    this._followCanvas(event, subType === 'zooming', subType === 'zoomed')
  }

  override HandlePanEvent(event: KroPanEvent): void {
    event.addParam('zoom', this.getPanZoomCanvas().getZoom())
    this._followCanvas(event, event.getSubType() === 'panning', event.getSubType() === 'panned')
  }

  /** Updates the overlay after the map has moved. While a movement is animated, the overlay is hidden. */
  _followCanvas(event: KroPanEvent | KroZoomEvent, begins: boolean, ends: boolean): void {
    const drawing = this._drawing
    if (!drawing) return
    if (begins && event.getAnimator()) drawing.overlay.setVisible(false)
    if (!ends) return
    const canvas = this.getPanZoomCanvas()
    drawing.follow(canvas)
    drawing.overlay.setVisible(true)
    event.addParam('panX', canvas.getPanX())
    event.addParam('panY', canvas.getPanY())
    KroEventDispatcher.dispatchEvent(this._callback, this._callbackObj, this, event)
    this.getContext().queueRender()
  }

  /** Replaces the selected areas by the areas within them. */
  drillDown(): void {
    const drawing = this._drawing
    if (!drawing) return
    const region = drawing.drilling.down()
    this._showDrilled(drawing, region)
  }

  drillUp(): void {
    const drawing = this._drawing
    if (!drawing) return
    drawing.drilling.up()
    this._showDrilled(drawing, drawing.getBounds())
  }

  _showDrilled(drawing: MapDrawing, region: KroRectangle | undefined): void {
    const { zoomsOnDrill, fadesOnDrill } = drawing.settings
    if (zoomsOnDrill && region) this._fit(region)
    this.stopAnimation()
    const change = this._update(drawing)
    const parts = [change.leaving, change.entering].map(set => [...set].flatMap(part => part.getShownParts()))
    const [leaving, entering] = parts as [KroDisplayable[], KroDisplayable[]]
    const fade = fadesOnDrill
      ? KroBlackBoxAnimationHandler.getCombinedAnimation(
          this.getContext(),
          KroBlackBoxAnimationHandler.ALPHA_FADE,
          leaving,
          entering,
          drawing.getBounds(),
          FADE_DURATION,
        )
      : undefined
    this._play(fade, () => change.end())
  }

  /** Shows the whole map in its initial state, with nothing selected. */
  resetMap(): void {
    const drawing = this._drawing
    if (!drawing) return
    this.stopAnimation()
    this._eventHandler.clearSelections(false)
    drawing.drilling.reset()
    this._update(drawing).end()
    this.fitMap()
  }

  /** Zooms to the given region, or else to the selection. */
  fitRegion(region: KroDisplayable | undefined = this._drawing?.selection): void {
    const box = region?.getDimensions(this.getPanZoomCanvas().getContentPane())
    if (box?.w && box.h) this._fit(box)
  }

  fitMap(): void {
    if (this._drawing) this._fit(this._drawing.getBounds())
  }

  _fit(box: KroRectangle): void {
    const animator = new KroAnimator(this.getContext(), FIT_DURATION)
    this.getPanZoomCanvas().zoomToFit(animator, box)
    animator.play()
  }

  /** The next drill step applies to the areas that were selected last. */
  handleSelection(layer: KroMapDataLayer): void {
    const mapLayer = layer.getMapLayer()
    if (!(mapLayer instanceof KroMapAreaLayer)) return
    const areas = layer.getAreaObjects().filter(obj => obj.isSelected())
    this._drawing!.drilling.select(
      mapLayer,
      areas.map(obj => obj.getAreaId()!),
    )
  }

  /** Makes the next `drillUp` close the area that contains this one. */
  selectWithin(area: KroMapArea): void {
    const id = area.getAreaName()
    const layer = this._drawing!.areaLayers.find(({ Areas }) => Areas.get(id) === area)
    if (layer) this._drawing!.drilling.select(layer, [id])
  }

  /** Sets the data layer that the following popup events refer to. */
  setEventClientId(clientId: string): void {
    this._eventClientId = clientId
  }

  /** Passes all events that the user causes on to the host. */
  _dispatchEvent(event: KroBaseComponentEvent): void {
    if (event instanceof KroShowPopupEvent || event instanceof KroHidePopupEvent) {
      event.addParam('clientId', this._eventClientId)
    } else if (event instanceof KroMapDrillEvent) this._handleDrill(event)
    KroEventDispatcher.dispatchEvent(this._callback, this._callbackObj, this, event)
  }

  _handleDrill(event: KroMapDrillEvent): void {
    event.addParam('clientId', this._eventClientId)
    const type = event.getDrillType()
    if (type === KroMapDrillEvent.DRILL_DOWN) this.drillDown()
    else if (type === KroMapDrillEvent.DRILL_UP) this.drillUp()
    else this.resetMap()
    const areas = this.getDataLayers().flatMap(layer => layer.getAreaObjects())
    event.setDisclosed(areas.filter(obj => obj.isDrilled()).map(obj => obj.getId()))
  }

  override destroy(): void {
    this.stopAnimation()
    this._eventHandler.destroy()
    super.destroy()
  }
}
KroObj.createSubclass(KroThematicMap, DragAndDropMap, 'KroThematicMap')

/** Taps on parts that are leaving are ignored. */
function ignoreTaps(leaving: readonly KroDisplayable[]): void {
  for (const part of leaving) part.setMouseEnabled(false)
}

/** Whether two documents differ only in their data. */
function hasSameMap(one: KroXmlNode, other: KroXmlNode): boolean {
  const [parts, otherParts] = [one, other].map(root =>
    root.getChildNodes().filter(node => node.getName() !== 'layers'),
  ) as [KroXmlNode[], KroXmlNode[]]
  return parts.length === otherParts.length && parts.every((part, at) => part.equals(otherParts[at]!))
}
