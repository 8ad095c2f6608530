import {
  type KroFill,
  KroObj,
  KroPainted,
  KroSolidFill,
  type KroSolidStroke,
  KroStroke,
  type KroSvgContext,
  type PlatformObject,
} from '#toolkit'
import { KroSvgContainer } from './container.ts'
import { cssColor, linkElement } from './elements.ts'
import { remeasureFiltered } from './filter-region.ts'
import { claimPaint, releasePaint } from './paints.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/**
 * The base of all platform objects with a figure. The element of a figure cannot contain others. If there are children,
 * a group contains that element and theirs, and takes over the attributes that apply to all of them.
 */
export abstract class KroSvgShape extends KroPainted(KroSvgContainer) {
  declare _childGroupElem: SVGGElement | undefined

  override _Init(id?: any, name?: any, ..._args: any[]): void {
    super._Init(id, name)
    this._elem.setAttribute('fill', 'none')
  }

  override getElem(): SVGGraphicsElement {
    return this._childGroupElem ?? this._elem
  }

  override addChild(child: PlatformObject): void {
    this.CreateChildGroupElem()
    super.addChild(child)
  }

  override removeChild(child: PlatformObject): void {
    super.removeChild(child)
    if (this._obj.getNumChildren() === 1) this._removeChildGroupElem()
  }

  GetAttributesTransferableToGroup(): string[] {
    return ['transform', 'opacity', 'style', 'visibility', 'pointer-events', 'clip-path', 'cursor', 'filter']
  }

  CreateChildGroupElem(): void {
    if (this._childGroupElem) return
    const group = KroSvgShapeUtils.createElement('g', this._id && `${this._id}_g`)
    linkElement(group, this)
    this._elem.replaceWith(group)
    group.append(this._elem)
    this._handOver(this._elem, group, this.GetAttributesTransferableToGroup())
    this._childGroupElem = group
  }

  /** Keeps a group that has no parent. */
  _removeChildGroupElem(): void {
    const group = this._childGroupElem
    if (!group?.parentNode) return
    group.replaceWith(this._elem)
    this._handOver(group, this._elem, this.GetAttributesTransferableToGroup())
    this._childGroupElem = undefined
  }

  override setFill(fill: KroFill | undefined): void {
    if (fill && fill === this._fill) return
    const reference = fill && claimPaint(fill, this)
    if (this._fill) releasePaint(this._fill, this)
    super.setFill(fill)
    if (!fill) this._writePaint('fill', 'none', 1)
    else if (reference) this._writePaint('fill', reference, 1)
    else if (fill instanceof KroSolidFill)
      this._writePaint('fill', cssColor(fill.getColor()), fill.getAlpha())
  }

  override setStroke(stroke: KroStroke | undefined): void {
    const reference = stroke && claimPaint(stroke, this)
    if (this._stroke) releasePaint(this._stroke, this)
    super.setStroke(stroke)
    remeasureFiltered(this._obj)
    if (!stroke) {
      for (const name of STROKE_ATTRIBUTES) this._write(name, undefined)
      return
    }
    const color = reference ?? cssColor((stroke as KroSolidStroke).getColor())
    this._writePaint('stroke', color, stroke.getAlpha())
    this._write('stroke-width', stroke.getWidth())
    const isDashed = (stroke.getType() ?? KroStroke.SOLID) !== KroStroke.SOLID
    this._write('stroke-dasharray', (isDashed && stroke.getDash()) || undefined)
    this._write('stroke-linejoin', stroke.getLineJoin() || undefined)
    this._write('stroke-linecap', stroke.getLineEnd() || undefined)
    this._write('stroke-miterlimit', stroke.getMiterLimit() || undefined)
  }

  override _moveTo(home: KroSvgContext): void {
    const [fill, stroke] = [this._fill, this._stroke]
    this.setFill(undefined)
    this.setStroke(undefined)
    super._moveTo(home)
    this.setFill(fill)
    this.setStroke(stroke)
  }

  _writePaint(name: 'fill' | 'stroke', color: string | undefined, alpha: number): void {
    this._write(name, color)
    this._write(OPACITIES[name], alpha === 1 ? undefined : alpha)
  }
}
KroObj.createSubclass(KroSvgShape, KroSvgContainer, 'KroSvgShape')

const OPACITIES = { fill: 'fill-opacity', stroke: 'stroke-opacity' }

const STROKE_ATTRIBUTES = [
  'stroke',
  'stroke-opacity',
  'stroke-width',
  'stroke-dasharray',
  'stroke-linejoin',
  'stroke-linecap',
  'stroke-miterlimit',
]
