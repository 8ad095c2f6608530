import {
  type KroFill,
  KroObj,
  KroSolidFill,
  KroSolidStroke,
  KroStroke,
  type PlatformObject,
  type PlatformShape,
} from '#toolkit'
import { KroSvgContainer } from './container.ts'
import type { FigureName } from './displayable.ts'
import { cssColor, linkElement } from './elements.ts'
import { remeasureFiltered } from './filter-region.ts'
import { claimPaint, releasePaint } from './paints.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/**
 * The base of what has a figure. Its element cannot hold others: once it has children, a group holds the element and
 * theirs, and takes over the attributes that count for all of them.
 */
export abstract class KroSvgShape extends KroSvgContainer implements PlatformShape {
  declare _childGroupElem: SVGGElement | undefined
  declare _fill: KroFill | undefined
  declare _stroke: KroStroke | undefined
  declare _bHollow: boolean
  /** What the shape had before it became hollow. */
  declare _origFill: KroFill | undefined
  declare _origStroke: KroStroke | undefined

  override _Init(id: any, name: any, ..._args: any[]): void {
    super._Init(id, name as FigureName)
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

  /** A group that stands nowhere stays. */
  _removeChildGroupElem(): void {
    const group = this._childGroupElem
    if (!group?.parentNode) return
    group.replaceWith(this._elem)
    this._handOver(group, this._elem, this.GetAttributesTransferableToGroup())
    this._childGroupElem = undefined
  }

  getFill(): KroFill | undefined {
    return this._fill
  }

  setFill(fill: KroFill | undefined): void {
    if (fill && fill === this._fill) return
    const reference = fill && claimPaint(fill, this)
    if (this._fill) releasePaint(this._fill, this)
    this._fill = fill
    if (!fill) this._writePaint('fill', 'none', 1)
    else if (reference) this._writePaint('fill', reference, 1)
    else if (fill instanceof KroSolidFill)
      this._writePaint('fill', cssColor(fill.getColor()), fill.getAlpha())
  }

  getStroke(): KroStroke | undefined {
    return this._stroke
  }

  setStroke(stroke: KroStroke | undefined): void {
    const reference = stroke && claimPaint(stroke, this)
    if (this._stroke) releasePaint(this._stroke, this)
    this._stroke = stroke
    remeasureFiltered(this._obj)
    if (!stroke) {
      for (const name of STROKE_ATTRIBUTES) this._write(name, undefined)
      return
    }
    const color = reference ?? cssColor((stroke as KroSolidStroke).getColor())
    if (color) this._writePaint('stroke', color, stroke.getAlpha())
    this._write('stroke-width', stroke.getWidth())
    const isDashed = (stroke.getType() ?? KroStroke.SOLID) !== KroStroke.SOLID
    this._write('stroke-dasharray', (isDashed && stroke.getDash()) || undefined)
    this._write('stroke-linejoin', stroke.getLineJoin() || undefined)
    this._write('stroke-linecap', stroke.getLineEnd() || undefined)
    this._write('stroke-miterlimit', stroke.getMiterLimit() || undefined)
  }

  isHollow(): boolean {
    return this._bHollow
  }

  /** The outline has the given colour or that of the fill; one without a colour is black. */
  setHollow(color?: string, strokeWidth = 1): void {
    if (this._bHollow) {
      this.setFill(this._origFill)
      this.setStroke(this._origStroke)
    } else {
      this._origFill = this._fill
      this._origStroke = this._stroke
      this.setFill(new KroSolidFill('#ffffff', HOLLOW_ALPHA))
      this.setStroke(outlineStroke(color, this._origFill, strokeWidth))
    }
    this._bHollow = !this._bHollow
  }

  _writePaint(name: 'fill' | 'stroke', color: string | undefined, alpha: number): void {
    this._write(name, color)
    this._write(OPACITIES[name], alpha === 1 ? undefined : alpha)
  }
}
KroObj.createSubclass(KroSvgShape, KroSvgContainer, 'KroSvgShape')
Object.assign(KroSvgShape.prototype, { _bHollow: false })

/** Not seen, and yet the inside of the shape takes input. */
export const HOLLOW_ALPHA = 0.001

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

function outlineStroke(color: string | undefined, fill: KroFill | undefined, width: number): KroSolidStroke {
  const source = color ? new KroSolidFill(color) : fill
  if (!(source instanceof KroSolidFill)) return new KroSolidStroke('black', 1, width)
  return new KroSolidStroke(source.getColor(), source.getAlpha(), width)
}
