import { KroObj } from '../core/obj.ts'

/** A number, or the value of an SVG attribute. */
type Length = number | string | null | undefined

/** `type` is one of the codes of `KroClipPath`. */
export type ClipRegion =
  | { type: 1; x: Length; y: Length; w: Length; h: Length; rx?: Length; ry?: Length }
  | { type: 2; d: string }
  | { type: 3; points: string }
  | { type: 4; cx: Length; cy: Length; rx: Length; ry: Length }
  | { type: 5; cx: Length; cy: Length; r: Length }

/**
 * Limits the visible part of a display object to the union of its regions. Back ends may cache the definition by id, so
 * all regions must be added before the clip path is first used.
 */
export class KroClipPath extends KroObj {
  static readonly NONE = 0
  static readonly RECT = 1
  static readonly PATH = 2
  static readonly POLYGON = 3
  static readonly ELLIPSE = 4
  static readonly CIRCLE = 5

  declare _id: string | undefined
  declare _regions: ClipRegion[]

  constructor(id?: string) {
    super()
    if (new.target === KroClipPath) this.Init(id)
  }

  Init(id?: string): void {
    this._id = id
    this._regions = []
  }

  getId(): string | undefined {
    return this._id
  }

  getRegions(): ClipRegion[] {
    return this._regions
  }

  addRect(x: Length, y: Length, w: Length, h: Length, rx?: Length, ry?: Length): void {
    this._addRegion({ type: KroClipPath.RECT, x, y, w, h, rx, ry })
  }

  addCircle(cx: Length, cy: Length, r: Length): void {
    this._addRegion({ type: KroClipPath.CIRCLE, cx, cy, r })
  }

  addEllipse(cx: Length, cy: Length, rx: Length, ry: Length): void {
    this._addRegion({ type: KroClipPath.ELLIPSE, cx, cy, rx, ry })
  }

  /** Takes the points in the format of an SVG polygon. */
  addPolygon(points: string): void {
    this._addRegion({ type: KroClipPath.POLYGON, points })
  }

  addPath(d: string): void {
    this._addRegion({ type: KroClipPath.PATH, d })
  }

  _addRegion(region?: ClipRegion): void {
    if (region) this._regions.push(region)
  }
}
KroObj.createSubclass(KroClipPath, KroObj, 'KroClipPath')
