import { KroContainer, type KroContext, KroMatrix, type KroPoint, KroRectangle } from '#toolkit'
import { Looks } from './document/looks.ts'
import type { MapSettings } from './document/settings.ts'
import { Drilling } from './interaction/drilling.ts'
import type { KroMapAreaLayer } from './layers/area-layer.ts'
import type { KroMapDataLayer } from './layers/data-layer.ts'
import type { KroMapLayer } from './layers/map-layer.ts'
import type { KroMapDataArea } from './objects/data-area.ts'
import { KroMapDataMarker } from './objects/data-marker.ts'
import type { KroPanZoomCanvas } from './pan-zoom/pan-zoom-canvas.ts'

/** Data that replace others with a transition. */
export interface Replacement {
  former: KroMapDataLayer
  layer: KroMapDataLayer
  animation: string
  duration: number
}

/** The label of a marker, or the name of an area. */
interface MapText {
  /** Returns the box of the text at a zoom, in pixels, or undefined while it is out of view. */
  getTextBox(zoom: number): KroRectangle | undefined
  setTextVisible(isVisible: boolean): void
}

/** The least space between two numbers on one line, in pixels. Without it, they are read as one. */
const NUMBER_GAP = 4

/** The boxes of whole layers. They are cached, since the browser has to lay out a map again to measure it. */
const boxes = new WeakMap<object, KroRectangle>()

/** The drawing of a document: its layers, and the containers that these draw into. */
export class MapDrawing {
  readonly settings: MapSettings
  readonly looks: Looks
  readonly drilling = new Drilling(this)

  /** Is moved and scaled with the map. Contains the areas without data, and above them those with data. */
  readonly content: KroContainer
  readonly areas: KroContainer
  readonly dataAreas: KroContainer
  /** Is moved with the map, but not scaled, so that names and markers keep their size. */
  readonly overlay: KroContainer
  readonly above: KroContainer
  /** The selected areas, and the lines around and beside areas. They are scaled with the map. */
  readonly selection: KroContainer
  readonly outlines: KroContainer
  readonly points: KroContainer
  readonly labels: KroContainer

  /** The places that a custom base map defines. */
  readonly places = new Map<string, { point: KroPoint; name: string }>()
  /** The layers with areas. The first one is shown initially, the others when it is drilled. */
  readonly areaLayers: KroMapAreaLayer[] = []
  /** The layers with markers only. */
  readonly pointLayers: KroMapLayer[] = []
  replacements: Replacement[] = []
  /** Undefined until the map has been placed. */
  zoom: number | undefined
  #isZooming = false
  #view: KroRectangle | undefined

  constructor(context: KroContext, settings: MapSettings) {
    this.settings = settings
    this.looks = new Looks(context)
    const make = (parent?: KroContainer) => {
      const container = new KroContainer(context)
      parent?.addChild(container)
      return container
    }
    this.content = make()
    this.areas = make(this.content)
    this.dataAreas = make(this.content)
    this.overlay = make()
    this.above = make(this.overlay)
    this.selection = make(this.above)
    this.points = make(this.above)
    this.labels = make(this.above)
    this.outlines = make(this.above)
  }

  getLayers(): KroMapLayer[] {
    return [...this.areaLayers, ...this.pointLayers]
  }

  getLayer(name: string | undefined): KroMapLayer | undefined {
    return this.getLayers().find(layer => layer.getLayerName() === name)
  }

  getDataLayers(): KroMapDataLayer[] {
    return this.getLayers().flatMap(layer => layer.getDataLayers())
  }

  /**
   * Returns the box of the whole map, including the names beside it, or of the area that is shown alone. It is known once
   * the map is on the page.
   */
  getBounds(): KroRectangle {
    const ground = this.areaLayers[0]?.getGround()
    if (!ground) return boxAround(this.#getAreas().filter(area => area.getDataLayer().isIsolated()))
    const known = boxes.get(ground)
    if (known) return known
    const box = this.#withSelection(this.content.getDimensions())
    if (!box.w || !box.h) return box
    for (const [x, y, w, h] of this.areaLayers[0]!.getPlacesBeside()) {
      box.grow(x, y)
      box.grow(x + w, y + h)
    }
    boxes.set(ground, box)
    return box
  }

  /** Extends the box of some areas to the selected ones, which are drawn above all others. */
  #withSelection(box: KroRectangle): KroRectangle {
    return box.getUnion(boxAround(this.#getAreas().filter(area => area.isSelected())))
  }

  #getAreas(): KroMapDataArea[] {
    return this.getDataLayers().flatMap(layer => layer.getAreaObjects())
  }

  /** Returns the box of all areas and markers with data within the bounds of the map, or undefined if there are none. */
  getDataRegion(): KroRectangle | undefined {
    const bounds = this.getBounds()
    const areas = this.#withSelection(this.dataAreas.getDimensions())
    let box = areas.w ? areas : undefined
    for (const layer of this.getDataLayers()) {
      for (const { Center } of layer.getDataObjects()) {
        if (!bounds.containsPoint(Center.x, Center.y)) continue
        box ??= new KroRectangle(Center.x, Center.y)
        box.grow(Center.x, Center.y)
      }
    }
    return box
  }

  /** Updates everything above the map to its position and zoom. During a zoom gesture, more steps may follow. */
  follow(canvas: KroPanZoomCanvas): void {
    const matrix = canvas.getContentPane().getMatrix()
    const isZooming = canvas.isZooming()
    const context = this.overlay.getContext()
    const zoom = matrix.getA()
    this.overlay.setMatrix(new KroMatrix(context, 1, 0, 0, 1, matrix.getTx(), matrix.getTy()))
    if (zoom !== this.zoom || isZooming !== this.#isZooming) {
      this.zoom = zoom
      this.#isZooming = isZooming
      this.outlines.setMatrix(new KroMatrix(context, zoom, 0, 0, zoom))
      for (const layer of this.getLayers()) layer.HandleZoomEvent(zoom, isZooming)
    }
    this.#view = canvas.getViewport()
    this.showInView()
  }

  /**
   * Shows what may be in view. Of texts that would overlap, only the first is shown: labels of data come before names. A
   * label is also hidden by the marker of another item, and so is a name unless the map is to show all names. A number
   * that the edge of the view would cut is hidden, since it could be misread.
   */
  showInView(): void {
    const [view, zoom] = [this.#view, this.zoom]
    if (!view || !zoom) return
    for (const layer of this.getLayers()) layer.setView(view, zoom)
    const dataLayers = this.getDataLayers()
    const points = dataLayers.flatMap(layer => layer.getDataObjects())
    const shapes = points.map(point => point.getShapeBox(zoom))
    const screen = new KroRectangle(view.x * zoom, view.y * zoom, view.w * zoom, view.h * zoom)
    const isWhole = ({ x, y, w, h }: KroRectangle) =>
      screen.containsPoint(x, y) && screen.containsPoint(x + w, y + h)
    const taken: KroRectangle[] = []
    const show = (text: MapText, letters: string, obstacles: typeof shapes, ownShape?: KroRectangle) => {
      const box = text.getTextBox(zoom)
      if (!box) return
      const { x, y, w, h } = box
      const isNumber = /\p{Nd}/u.test(letters)
      const line = new KroRectangle(x - NUMBER_GAP, y + h / 2, w + 2 * NUMBER_GAP, 1)
      const isFree =
        (isWhole(box) || !isNumber) &&
        !taken.some(other => other.intersects(box) || (isNumber && other.intersects(line))) &&
        !obstacles.some(shape => shape !== ownShape && shape?.intersects(box))
      text.setTextVisible(isFree)
      if (isFree) taken.push(box)
    }
    points.forEach((point, i) => {
      if (!(point instanceof KroMapDataMarker)) return
      show(point, point.getLabel()?.getTextString() ?? '', shapes, shapes[i])
    })
    const areas = [
      ...dataLayers.flatMap(layer => layer.getAreaObjects().map(({ Shape }) => Shape)),
      ...this.areaLayers.flatMap(({ Areas }) => [...Areas.values()]),
    ]
    const showsAllNames = this.areaLayers.some(layer => layer.getOptions().labelDisplay === 'on')
    for (const area of areas) {
      const label = area.getLabel()
      if (label) show(label, label.getText(), showsAllNames ? [] : shapes)
    }
  }

  destroy(): void {
    for (const container of [this.content, this.overlay]) container.discard()
  }
}

function boxAround(areas: readonly KroMapDataArea[]): KroRectangle {
  return areas.reduce((box, { Shape }) => box.getUnion(Shape.getDimensions()), new KroRectangle())
}
