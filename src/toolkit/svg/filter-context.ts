import { type KroBevel, KroColorUtils, KroMath, KroObj, type KroShadow } from '#toolkit'
import { type Attributes, setAttributes } from './elements.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/** The state of a filter that is being built. Each effect adds primitives, and a layer beneath or above the object. */
export class KroSvgFilterContext extends KroObj {
  declare _resultCount: number
  declare _under: string[]
  declare _over: string[]

  constructor() {
    super()
    if (new.target === KroSvgFilterContext) this.Init()
  }

  Init(): void {
    this._resultCount = 0
    this._under = []
    this._over = []
  }

  /** The results that are painted beneath the object and above it, bottommost first. */
  getResultIdsUnder(): string[] {
    return this._under
  }

  getResultIdsOver(): string[] {
    return this._over
  }

  createResultId(prefix?: string): string {
    return `${prefix || 'filtRes'}${this._resultCount++}`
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

type PrimitiveName = Extract<keyof SVGElementTagNameMap, `fe${string}`>

export function appendPrimitive(filter: SVGFilterElement, name: PrimitiveName, attributes: Attributes): void {
  const primitive = KroSvgShapeUtils.createElement(name)
  setAttributes(primitive, attributes)
  filter.append(primitive)
}

type Row = [red: number, green: number, blue: number, alpha: number, shift: number]

/** Adds a colour matrix, with a row for each channel of the result. */
export function appendColorMatrix(
  filter: SVGFilterElement,
  rows: [Row, Row, Row, Row],
  attributes: { in: string; result?: string },
): void {
  appendPrimitive(filter, 'feColorMatrix', { ...attributes, type: 'matrix', values: rows.flat().join(' ') })
}

/** Returns a colour matrix that paints the silhouette of the input. */
export function silhouette(color: string, alpha: number): [Row, Row, Row, Row] {
  const { getRed, getGreen, getBlue } = KroColorUtils
  return [
    [0, 0, 0, getRed(color) / 255, 0],
    [0, 0, 0, getGreen(color) / 255, 0],
    [0, 0, 0, getBlue(color) / 255, 0],
    [0, 0, 0, alpha, 0],
  ]
}

/** Returns a colour matrix that makes the input more or less opaque. */
export function strengthen(strength: number): [Row, Row, Row, Row] {
  return [
    [1, 0, 0, 0, 0],
    [0, 1, 0, 0, 0],
    [0, 0, 1, 0, 0],
    [0, 0, 0, strength, 0],
  ]
}

/** Fills the whole region with a colour. The alpha of the colour is ignored. */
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

/** Returns how far an effect is shifted from its object. */
export function offsetOf({ _angle, _distance }: KroBevel | KroShadow): { dx: number; dy: number } {
  const angle = KroMath.degreesToRads(_angle)
  return { dx: Math.cos(angle) * _distance, dy: Math.sin(angle) * _distance }
}
