import { type KroBevel, KroColorUtils, KroMath, KroObj, KroRectangle, type KroShadow } from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'
import { type Attributes, setAttributes } from './elements.ts'
import { DEFAULT_REGION, type Room, writeFilterRegion } from './filter-region.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/** A filter while it is built: each effect adds its primitives, and a layer beneath or above the object. */
export class KroSvgFilterContext extends KroObj {
  declare _region: KroRectangle
  declare _room: Room
  declare _resultCount: number
  declare _under: string[]
  declare _over: string[]

  constructor() {
    super()
    if (new.target === KroSvgFilterContext) this.Init()
  }

  Init(): void {
    const { x, y, w, h } = DEFAULT_REGION
    this._region = new KroRectangle(x, y, w, h)
    this._room = { left: 0, top: 0, right: 0, bottom: 0 }
    this._resultCount = 0
    this._under = []
    this._over = []
  }

  /** In percent. Effects widen it in place. */
  getRegionPctRect(): KroRectangle {
    return this._region
  }

  /** The results that are painted beneath the object, and above it; the first is the lowest. */
  getResultIdsUnder(): string[] {
    return this._under
  }

  getResultIdsOver(): string[] {
    return this._over
  }

  createResultId(prefix?: string): string {
    return `${prefix || 'filtRes'}${this._resultCount++}`
  }

  getRoom(): Room {
    return this._room
  }

  /** Widens the region of an object with this box, if that is known, by what an effect needs around it. */
  makeRoom(box: KroRectangle | undefined, { left, top, right, bottom }: Room): void {
    const room = this._room
    room.left = Math.max(room.left, left)
    room.top = Math.max(room.top, top)
    room.right = Math.max(room.right, right)
    room.bottom = Math.max(room.bottom, bottom)
    if (!box?.w || !box.h) return
    const region = this._region
    region.x = Math.min(region.x, (-left / box.w) * 100)
    region.y = Math.min(region.y, (-top / box.h) * 100)
    region.w = Math.max(region.w, 100 + ((left + right) / box.w) * 100)
    region.h = Math.max(region.h, 100 + ((top + bottom) / box.h) * 100)
  }

  /** Stacks the layers with the object between them. */
  appendMerge(filter: SVGFilterElement): void {
    const merge = KroSvgShapeUtils.createElement('feMerge')
    for (const layer of [...this._under, 'SourceGraphic', ...this._over]) {
      const node = KroSvgShapeUtils.createElement('feMergeNode')
      node.setAttribute('in', layer)
      merge.append(node)
    }
    filter.append(merge)
  }
}
KroObj.createSubclass(KroSvgFilterContext, KroObj, 'KroSvgFilterContext')

/** Puts a filter together from what the effects add. */
export function buildFilter(
  id: string,
  displayable: KroSvgDisplayable,
  addPrimitives: (filter: SVGFilterElement, context: KroSvgFilterContext) => void,
): SVGFilterElement {
  const filter = KroSvgShapeUtils.createElement('filter', id)
  // Colours come out as they were given: filters would else reckon in linear light.
  filter.setAttribute('color-interpolation-filters', 'sRGB')
  const context = new KroSvgFilterContext()
  addPrimitives(filter, context)
  writeFilterRegion(filter, context, displayable)
  context.appendMerge(filter)
  return filter
}

type PrimitiveName = Extract<keyof SVGElementTagNameMap, `fe${string}`>

export function appendPrimitive(filter: SVGFilterElement, name: PrimitiveName, attributes: Attributes): void {
  const primitive = KroSvgShapeUtils.createElement(name)
  setAttributes(primitive, attributes)
  filter.append(primitive)
}

type Row = [red: number, green: number, blue: number, alpha: number, shift: number]

/** Changes colours; each channel of the result is a row. */
export function appendColorMatrix(
  filter: SVGFilterElement,
  rows: [Row, Row, Row, Row],
  attributes: { in: string; result?: string },
): void {
  appendPrimitive(filter, 'feColorMatrix', { ...attributes, type: 'matrix', values: rows.flat().join(' ') })
}

/** The colour matrix that paints the silhouette of what is filtered. */
export function silhouette(color: string, alpha: number): [Row, Row, Row, Row] {
  const { getRed, getGreen, getBlue } = KroColorUtils
  return [
    [0, 0, 0, getRed(color) / 255, 0],
    [0, 0, 0, getGreen(color) / 255, 0],
    [0, 0, 0, getBlue(color) / 255, 0],
    [0, 0, 0, alpha, 0],
  ]
}

/** The colour matrix that makes what is filtered more or less opaque. */
export function strengthen(strength: number): [Row, Row, Row, Row] {
  return [
    [1, 0, 0, 0, 0],
    [0, 1, 0, 0, 0],
    [0, 0, 1, 0, 0],
    [0, 0, 0, strength, 0],
  ]
}

/** Fills everything with the colour; its own alpha does not count. */
export function appendFlood(
  filter: SVGFilterElement,
  source: 'SourceGraphic' | 'SourceAlpha',
  color: string,
  opacity: number,
  result: string,
): void {
  const { getRed, getGreen, getBlue, makeRGB } = KroColorUtils
  const rgb = makeRGB(getRed(color), getGreen(color), getBlue(color))
  appendPrimitive(filter, 'feFlood', { in: source, 'flood-opacity': opacity, 'flood-color': rgb, result })
}

export function makeRoomForBlur(
  context: KroSvgFilterContext,
  box: KroRectangle | undefined,
  blurX: number,
  blurY: number,
): void {
  const [x, y] = [2 * blurX, 2 * blurY]
  context.makeRoom(box, { left: x, top: y, right: x, bottom: y })
}

/** How far an effect is moved off its object. */
export function offsetOf({ _angle, _distance }: KroBevel | KroShadow): { dx: number; dy: number } {
  const angle = KroMath.degreesToRads(_angle)
  return { dx: Math.cos(angle) * _distance, dy: Math.sin(angle) * _distance }
}
