import { KroObj } from '../core/obj.ts'

/** Values are numbers, or the texts of SVG attributes. */
type Length = number | string | null | undefined

/** Told apart by the kind codes of `KroClipPath`. */
export type ClipRegion =
  | { type: 1; x: Length; y: Length; w: Length; h: Length; rx?: Length; ry?: Length }
  | { type: 2; d: string }
  | { type: 3; points: string }
  | { type: 4; cx: Length; cy: Length; rx: Length; ry: Length }
  | { type: 5; cx: Length; cy: Length; r: Length }

/**
 * The union of its regions is what stays visible of a display object. A back end may keep one definition for
 * each id, so all regions are added before the clip path is first used.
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

  /** Points as in the attribute of an SVG polygon. */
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
