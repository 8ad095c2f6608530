import {
  KroColorUtils,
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
  KroSolidFill,
  KroSolidStroke,
  KroText,
} from '#toolkit'
import type { Box, LabelInfo } from '../base-map-manager.ts'
import { strokeAt } from './paints.ts'
import { showWithin, standAt } from './stand-at.ts'

/** Texts of one look. They are measured without being drawn. */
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

  /** The colour that letters have where they stand on nothing, or on this fill. */
  colorOn(fill?: KroFill): string {
    const color = this.#style?.getStyle('color') ?? '#000000'
    if (!(fill instanceof KroSolidFill)) return color
    return KroColorUtils.getReadable(color, fill.getColor(), fill.getAlpha())
  }

  /** Its middle stands at its x. */
  newText(text: string): KroText {
    const label = new KroText(this.#context, text)
    if (this.#style) label.setCSSStyle(this.#style)
    label.alignMiddle()
    return label
  }
}

/** Which of its boxes a name takes: the first that is wide enough. -1: it has no room at this zoom. */
function findBox(width: number, boxes: readonly Box[], zoom: number): number {
  return boxes.findIndex(([, , boxWidth]) => boxWidth * zoom >= width)
}

/** What names are drawn into, and the lines that lead to them. */
export interface LabelLayers {
  labels: KroContainer
  outlines: KroContainer
}

/**
 * The name of an area. It stands where there is room for it, within the area or beside it with a line that leads there,
 * and is drawn only then: on a small map most names have no room.
 */
export class KroMapLabel extends KroObj {
  declare _text: string
  declare _style: LabelStyle
  declare _layers: LabelLayers
  declare _boxes: Box[]
  /** For each box but the first. */
  declare _lines: number[][]
  declare _size: { w: number; h: number } | undefined
  /** Holds the text: the browser would lay out one that is moved itself anew. */
  declare _label: KroContainer | undefined
  declare _letters: KroText
  declare _color: string
  declare _leaderLine: KroPolyline | undefined
  /** The place of the box that the name takes; -1 while it is not drawn. */
  declare _taken: number
  /** The names of some islands stand on the sea between them. */
  declare _isOnArea: boolean

  constructor(text?: string, info?: LabelInfo, style?: LabelStyle, layers?: LabelLayers) {
    super()
    if (new.target === KroMapLabel) this.Init(text!, info, style!, layers!)
  }

  /** Without boxes the name has that of its area. */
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

  /** What is seen of the label now. */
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
    this.followFill(area.getFill())
  }

  /** On the area, the name has letters that can be read there. */
  followFill(fill: KroFill | undefined): void {
    if (!this._label) return
    const color = this._style.colorOn(this._isOnArea ? fill : undefined)
    if (color !== this._color) this._letters.setFill(new KroSolidFill(color))
    this._color = color
  }

  _getCenter(): { x: number; y: number } {
    const [x, y, width, height] = this._boxes[this._taken]!
    return { x: x + width / 2, y: y + height / 2 }
  }

  /** A name that is not in the view is not drawn. */
  setView(view: KroRectangle, zoom: number): void {
    if (this._label) showWithin(view, zoom, this._label, this._getCenter(), this._size!.w)
  }

  getTextBox(zoom: number): KroRectangle | undefined {
    if (!this._label?.getVisible()) return undefined
    const { x, y } = this._getCenter()
    const { w, h } = this._size!
    return new KroRectangle(x * zoom - w / 2, y * zoom - h / 2, w, h)
  }

  setTextVisible(isVisible: boolean): void {
    this._label!.setVisible(isVisible)
    this._leaderLine?.setVisible(isVisible)
  }

  /** The name is measured once there may be room for it: no letter is narrower than a pixel. */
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
    this._isOnArea = place === 0 && covers(area, this._getCenter())
    if (!this._label) {
      this._label = new KroContainer(context)
      this._letters = this._style.newText(this._text)
      this._color = this._style.colorOn()
      this._label.addChild(this._letters)
      this._label.setMouseEnabled(false)
      this._layers.labels.addChild(this._label)
    }
    if (this._leaderLine) this._layers.outlines.removeChild(this._leaderLine)
    this._leaderLine = place > 0 ? new KroPolyline(context, this._lines[place - 1]) : undefined
    this._leaderLine?.setPixelHinting(true)
    this._layers.outlines.addChild(this._leaderLine)
  }

  /** Until the next update. */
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

let surface: CanvasRenderingContext2D | undefined

function covers(area: KroPath, { x, y }: { x: number; y: number }): boolean {
  surface ??= document.createElement('canvas').getContext('2d')!
  return surface.isPointInPath(new Path2D(area.getCmds()), x, y)
}

const LEADER_STROKE = new KroSolidStroke('#000000', 1, 1)
