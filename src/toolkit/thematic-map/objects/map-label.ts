import {
  KroContainer,
  type KroContext,
  KroCSSStyle,
  type KroDisplayable,
  type KroFill,
  KroObj,
  type KroPath,
  KroPathUtils,
  KroPolyline,
  KroRectangle,
  KroSolidStroke,
  KroText,
} from '#toolkit'
import type { Box, LabelInfo } from '../base-map-manager.ts'
import { strokeAt } from './paints.ts'
import { showWithin, standAt } from './stand-at.ts'

/** Creates texts of one style, and measures them without drawing them. */
export class LabelStyle {
  readonly #context: KroContext
  readonly #style: KroCSSStyle | undefined
  #meter: KroText | undefined

  constructor(context: KroContext, style?: string) {
    this.#context = context
    this.#style = style ? new KroCSSStyle(style) : undefined
  }

  measure(text: string): { w: number; h: number } {
    this.#meter ??= this.newText('')
    return this.#meter.measureText(text)
  }

  /** Returns a text that is centred at its x, and readable on any ground. */
  newText(text: string): KroText {
    const label = new KroText(this.#context, text)
    if (this.#style) label.setCSSStyle(this.#style)
    label.alignMiddle()
    label._adaptTo()
    return label
  }
}

/** Returns the index of the first box that is wide enough for a name at this zoom, or -1. */
function findBox(width: number, boxes: readonly Box[], zoom: number): number {
  return boxes.findIndex(([, , boxWidth]) => boxWidth * zoom >= width)
}

/** The containers for names and for the lines that lead to them. */
export interface LabelLayers {
  labels: KroContainer
  outlines: KroContainer
}

/**
 * The name of an area. It is placed within the area, or beside it with a connecting line. It is drawn only if there is
 * room, which most names do not have on a small map.
 */
export class KroMapLabel extends KroObj {
  declare _text: string
  declare _style: LabelStyle
  declare _layers: LabelLayers
  declare _boxes: Box[]
  /** The connecting lines of all boxes except the first. */
  declare _lines: number[][]
  declare _size: { w: number; h: number } | undefined
  /** Contains the text, and is moved instead of it, since the browser would lay out a moved text again. */
  declare _label: KroContainer | undefined
  declare _letters: KroText
  /** What the colours of the name are adapted to. Undefined beside the area. */
  declare _ground: KroFill | undefined
  declare _leaderLine: KroPolyline | undefined
  /** The index of the box that the name is in, or -1 while it is not drawn. */
  declare _taken: number

  constructor(text?: string, info?: LabelInfo, style?: LabelStyle, layers?: LabelLayers) {
    super()
    if (new.target === KroMapLabel) this.Init(text!, info, style!, layers!)
  }

  /** Without label info, the name is placed in the bounding box of its area. */
  Init(text: string, info: LabelInfo | undefined, style: LabelStyle, layers: LabelLayers): void {
    const [inside, ...beside] = info ?? []
    this._text = text
    this._style = style
    this._layers = layers
    this._boxes = inside ? [inside, ...beside.map(([box]) => box)] : []
    this._lines = beside.map(([, line]) => line)
    this._taken = -1
  }

  getText(): string {
    return this._text
  }

  getStyle(): LabelStyle {
    return this._style
  }

  /** Returns the parts of the label that are drawn at present. */
  getDisplayables(): KroDisplayable[] {
    return [this._label, this._leaderLine].filter(obj => !!obj)
  }

  /** Places the name for a zoom. */
  update(zoom: number, area: KroPath): void {
    if (!this._boxes.length) this._boxes.push(boxOf(area))
    const place = findBox(this._getWidth(zoom), this._boxes, zoom)
    if (place !== this._taken) this._take(place, area)
    if (place < 0) return
    const { x, y } = this._getCenter()
    standAt(this._label!, x * zoom, y * zoom - this._size!.h / 2)
    this._leaderLine?.setStroke(strokeAt(LEADER_STROKE, zoom))
    this.followFill(area)
  }

  /** Keeps the name readable. */
  followFill(area: KroPath): void {
    if (!this._label) return
    const fill = this._isOn(area) ? area.getFill() : undefined
    if (fill !== this._ground) this._letters._adaptTo(fill)
    this._ground = fill
  }

  _isOn(area: KroPath): boolean {
    if (this._taken !== 0) return false
    const box = this._boxes[0]!
    if (!insides.has(box)) insides.set(box, covers(area, this._getCenter()))
    return insides.get(box)!
  }

  _getCenter(): { x: number; y: number } {
    const [x, y, width, height] = this._boxes[this._taken]!
    return { x: x + width / 2, y: y + height / 2 }
  }

  /** Hides the name while it is out of view. */
  setView(view: KroRectangle, zoom: number): void {
    if (this._label) showWithin(view, zoom, this._label, this._getCenter(), this._size!.w)
  }

  _isSeen(): boolean {
    return !!this._label?.getVisible()
  }

  getTextBox(zoom: number): KroRectangle | undefined {
    if (!this._isSeen()) return undefined
    const { x, y } = this._getCenter()
    const { w, h } = this._size!
    return new KroRectangle(x * zoom - w / 2, y * zoom - h / 2, w, h)
  }

  setTextVisible(isVisible: boolean): void {
    this._label!.setVisible(isVisible)
    this._leaderLine?.setVisible(isVisible)
  }

  /** Measures the name only once there may be room for it, given that no letter is narrower than a pixel. */
  _getWidth(zoom: number): number {
    const least = this._text.length
    if (!this._size && findBox(least, this._boxes, zoom) < 0) return least
    this._size ??= this._style.measure(this._text)
    return this._size.w
  }

  _take(place: number, area: KroPath): void {
    if (place < 0) {
      this.remove()
      return
    }
    const context = area.getContext()
    this._taken = place
    if (!this._label) {
      this._label = new KroContainer(context)
      this._letters = this._style.newText(this._text)
      this._ground = undefined
      this._label.addChild(this._letters)
      this._label.setMouseEnabled(false)
      this._layers.labels.addChild(this._label)
    }
    if (this._leaderLine) this._layers.outlines.removeChild(this._leaderLine)
    this._leaderLine = place > 0 ? new KroPolyline(context, this._lines[place - 1]) : undefined
    this._leaderLine?.setPixelHinting(true)
    this._layers.outlines.addChild(this._leaderLine)
  }

  /** Removes the label until the next update. */
  remove(): void {
    for (const obj of this.getDisplayables()) obj.removeFromParent()
    this._label = undefined
    this._leaderLine = undefined
    this._taken = -1
  }
}
KroObj.createSubclass(KroMapLabel, KroObj, 'KroMapLabel')

function boxOf(area: KroPath): Box {
  const { x, y, w, h } = KroPathUtils.getDimensions(area.getCommands())
  return [x, y, w, h]
}

/**
 * Whether the first box of a name is on the area itself: the names of some islands are on the sea between them. Finding
 * it out takes time, and the boxes of a base map are the same for each map.
 */
const insides = new WeakMap<Box, boolean>()

let surface: CanvasRenderingContext2D | undefined

function covers(area: KroPath, { x, y }: { x: number; y: number }): boolean {
  surface ??= document.createElement('canvas').getContext('2d')!
  return surface.isPointInPath(new Path2D(area.getCmds()), x, y)
}

const LEADER_STROKE = new KroSolidStroke('#000000', 1, 1)
