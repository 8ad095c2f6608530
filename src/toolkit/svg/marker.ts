import { type KroDisplayable, KroFigures, KroMarker, KroObj } from '#toolkit'
import { KroSvgShape } from './shape.ts'

export class KroSvgMarker extends KroFigures.marker(KroSvgShape) {
  constructor(type?: number, id?: string, kind?: 'path' | 'g') {
    super()
    if (new.target === KroSvgMarker) this._Init(type, id, kind)
  }

  override setBounds(x: number, y: number, w: number, h: number, definition?: KroDisplayable): void {
    super.setBounds(x, y, w, h, definition)
    if (this._type !== KroMarker.IMAGE) return
    for (const [name, value] of Object.entries({ x, y, width: w, height: h })) this._set(name, value)
  }

  override setUnderlay(type: number, color: string, alpha: number): void {
    super.setUnderlay(type, color, alpha)
    this.CreateChildGroupElem()
    this.getElem().prepend((this._underlay as unknown as KroSvgMarker).getOuterElem())
  }

  /** A marker of several parts already is a group, which can contain children. */
  override CreateChildGroupElem(): void {
    if (!(this._elem instanceof SVGGElement)) super.CreateChildGroupElem()
  }

  /** The underlay needs the group even if there are no children. */
  override _removeChildGroupElem(): void {
    if (!this._underlay) super._removeChildGroupElem()
  }
}
KroObj.createSubclass(KroSvgMarker, KroSvgShape, 'KroSvgMarker')
