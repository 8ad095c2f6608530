import {
  KroContainer,
  type KroDisplayable,
  KroDisplayableUtils,
  KroMarker,
  KroMarkerDef,
  KroObj,
  KroPath,
  KroPathUtils,
  KroRectangle,
  type KroShape,
  KroSolidFill,
  type PlatformMarker,
} from '#toolkit'
import type { FigureName } from './displayable.ts'
import { type Attributes, setAttributes, writeLink } from './elements.ts'
import { KroSvgShape } from './shape.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

export class KroSvgMarker extends KroSvgShape implements PlatformMarker {
  declare _type: number
  declare _bounds: KroRectangle | undefined
  declare _defaultScale: number
  declare _underlay: KroSvgMarker | undefined
  declare _imageUri: string | undefined

  constructor(type?: number, id?: string, elementType?: FigureName) {
    super()
    if (new.target === KroSvgMarker) this._Init(type, id, elementType)
  }

  override _Init(type: any, id: any, elementType?: FigureName): void {
    super._Init(id, elementType ?? ELEMENTS.get(type) ?? 'rect')
    this._type = type
    this._defaultScale = 1
  }

  getType(): number {
    return this._type
  }

  getBounds(): KroRectangle | undefined {
    return this._bounds
  }

  getDefaultScale(): number {
    return this._defaultScale
  }

  setBounds(x: number, y: number, w: number, h: number, definition?: KroDisplayable): void {
    if (this._bounds) return
    this._bounds = new KroRectangle(x, y, w, h)
    if (this._type === KroMarker.IMAGE) {
      setAttributes(this._elem, { x, y, width: w, height: h })
      this._showImage(KroMarker.IMAGE_SOURCE)
    } else if (this._type === KroMarker.HUMAN || this._type === KroMarker.CUSTOM) {
      this._drawDefinition(definition as KroShape)
    } else {
      setAttributes(this._elem, outlineOf(this._type, this._bounds))
    }
  }

  UpdateMarkerImage(): void {
    const marker = this._obj as KroMarker
    if (marker.isHoverEffectShown()) {
      this._showImage(
        marker.isSelected() ? KroMarker.IMAGE_SOURCE_HOVER_SELECTED : KroMarker.IMAGE_SOURCE_HOVER,
      )
    } else {
      this._showImage(marker.isSelected() ? KroMarker.IMAGE_SOURCE_SELECTED : KroMarker.IMAGE_SOURCE)
    }
  }

  _showImage(state: number): void {
    const uri = (this._obj as KroMarker).GetMarkerImage(state)
    if (!uri || uri === this._imageUri) return
    this._imageUri = uri
    writeLink(this._elem, uri)
  }

  getUnderlay(): KroSvgMarker | undefined {
    return this._underlay
  }

  setUnderlay(type: number, color: string, alpha: number): void {
    const underlay = new KroSvgMarker(type)
    underlay.setObj(this._obj)
    underlay.setFill(new KroSolidFill(color, alpha))
    setAttributes(underlay._elem, underlayOutlineOf(type, this._bounds!, this._type === KroMarker.HUMAN))
    this.CreateChildGroupElem()
    this.getElem().prepend(underlay.getOuterElem())
    this._underlay = underlay
  }

  /** The group of several parts holds children as it is. */
  override CreateChildGroupElem(): void {
    if (!this._isGroup()) super.CreateChildGroupElem()
  }

  /** The underlay needs the group even without children. */
  override _removeChildGroupElem(): void {
    if (!this._underlay) super._removeChildGroupElem()
  }

  _isGroup(): boolean {
    return this._elem instanceof SVGGElement
  }

  /** Scales the definition into the middle of the bounds. A definition without a size draws nothing. */
  _drawDefinition(definition: KroShape): void {
    const context = this._getContext()
    const box = KroDisplayableUtils._getDimForced(context, definition) ?? endPointsOf(definition)
    if (!box?.w || !box.h) return
    const { x, y, w, h } = this._bounds!
    const size = Math.max(box.w, box.h)
    const keepsAspect = this._type === KroMarker.HUMAN || (this._obj as KroMarker).getMaintainAspect()
    const sx = w / (keepsAspect ? size : box.w)
    const sy = h / (keepsAspect ? size : box.h)
    const dx = x - box.x * sx + (w - box.w * sx) / 2
    const dy = y - box.y * sy + (h - box.h * sy) / 2
    this._defaultScale = box.h === size ? h / size : w / size

    const scaled = (cmds?: string) => KroPathUtils.transformPath(cmds, dx, dy, sx, sy)
    const strokeScale = Math.min(sx, sy)
    if (this._type === KroMarker.HUMAN) {
      this._write('d', scaled(KroMarkerDef.HUMAN_CMDS))
    } else if (!this._isGroup()) {
      if (definition instanceof KroPath) this._write('d', scaled(definition.getCmds()))
      copyLook(definition, this._obj as KroShape, strokeScale)
    } else {
      const parts = new KroContainer(context, `${definition.getId()}_x`)
      for (const part of definition._getChildren() as KroPath[]) {
        const path = new KroPath(context, scaled(part.getCmds()), part.getId())
        copyLook(part, path, strokeScale)
        parts.addChild(path)
      }
      ;(this._obj as KroMarker).addChild(parts)
    }
  }
}
KroObj.createSubclass(KroSvgMarker, KroSvgShape, 'KroSvgMarker')

const ELEMENTS = new Map<number, FigureName>([
  [KroMarker.CIRCLE, 'ellipse'],
  [KroMarker.DIAMOND, 'polygon'],
  [KroMarker.TRIANGLE_UP, 'polygon'],
  [KroMarker.TRIANGLE_DOWN, 'polygon'],
  [KroMarker.PLUS, 'polygon'],
  [KroMarker.HUMAN, 'path'],
  [KroMarker.IMAGE, 'image'],
])

const CORNER_RADIUS = 6

/** Near enough to the box of a path that cannot be measured, as while the drawing is hidden. */
function endPointsOf(definition: KroShape): KroRectangle | undefined {
  return definition instanceof KroPath ? KroPathUtils.getDimensions(definition.getCommands()) : undefined
}

function copyLook(source: KroShape, target: KroShape, strokeScale: number): void {
  const fill = source.getFill()
  if (fill) target.setFill(fill)
  if (source.getAlpha()) target.setAlpha(source.getAlpha())
  const stroke = source.getStroke()?.clone() as ReturnType<KroShape['getStroke']>
  if (!stroke) return
  stroke.setWidth(stroke.getWidth() * strokeScale)
  target.setStroke(stroke)
}

const polygon = (...points: number[]): Attributes => ({
  points: KroSvgShapeUtils.convertPointsArray(points),
})

function outlineOf(type: number, { x, y, w, h }: KroRectangle): Attributes {
  const [right, bottom, middleX, middleY] = [x + w, y + h, x + w / 2, y + h / 2]
  switch (type) {
    case KroMarker.SQUARE:
      return { x, y, width: w, height: h }
    case KroMarker.ROUNDED_RECTANGLE: {
      const radius = Math.min(CORNER_RADIUS, w / 4, h / 4)
      return { x, y, width: w, height: h, rx: radius, ry: radius }
    }
    case KroMarker.CIRCLE:
      return { cx: middleX, cy: middleY, rx: w / 2, ry: h / 2 }
    case KroMarker.TRIANGLE_UP:
      return polygon(x, bottom, right, bottom, middleX, y)
    case KroMarker.TRIANGLE_DOWN:
      return polygon(x, y, right, y, middleX, bottom)
    case KroMarker.DIAMOND:
      return polygon(middleX, y, right, middleY, middleX, bottom, x, middleY)
    case KroMarker.PLUS: {
      const [a, b, c, d] = [x + w / 3, x + (2 * w) / 3, y + h / 3, y + (2 * h) / 3]
      const upperHalf = [a, y, b, y, b, c, right, c, right, d, b, d]
      return polygon(...upperHalf, b, bottom, a, bottom, a, d, x, d, x, c, a, c, a, y)
    }
  }
  return {}
}

/** How far an underlay reaches beyond its marker, in halves of the marker's size. */
const UNDERLAY_PADS = {
  others: { square: 0.5, circle: 0.7, triangle: 1.3, base: 0.4, tip: 1.6, diamond: 1.1 },
  human: { square: 0.15, circle: 0.2, triangle: 0.5, base: 0.2, tip: 0.65, diamond: 0.4 },
}

function underlayOutlineOf(type: number, { x, y, w, h }: KroRectangle, isHuman: boolean): Attributes {
  const r = Math.max(w, h) / 2
  const pads = UNDERLAY_PADS[isHuman ? 'human' : 'others']
  const [triangle, base, tip, diamond] = [pads.triangle * r, pads.base * r, pads.tip * r, pads.diamond * r]
  const [right, bottom] = [x + 2 * r, y + 2 * r]
  switch (type) {
    case KroMarker.SQUARE: {
      const pad = pads.square * r
      return { x: x - pad, y: y - pad, width: 2 * (r + pad), height: 2 * (r + pad) }
    }
    case KroMarker.CIRCLE: {
      const radius = r + pads.circle * r
      return { cx: x + w / 2, cy: y + h / 2, rx: radius, ry: radius }
    }
    case KroMarker.TRIANGLE_UP:
      return polygon(x - triangle, bottom + base, x + r, y - tip, right + triangle, bottom + base)
    case KroMarker.TRIANGLE_DOWN:
      return polygon(x - triangle, y - base, right + triangle, y - base, x + r, bottom + tip)
    case KroMarker.DIAMOND:
      return polygon(x - diamond, y + r, x + r, y - diamond, right + diamond, y + r, x + r, bottom + diamond)
  }
  return {}
}
