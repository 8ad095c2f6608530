import { KroContainer, type KroShape } from '../display/container.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroDisplayableUtils } from '../display/displayable-utils.ts'
import { KroMarkerDef } from '../display/marker/definitions.ts'
import { KroMarker } from '../display/marker/marker.ts'
import { markerOutline, underlayOutline } from '../display/marker/outlines.ts'
import type { PlatformMarker } from '../display/platform-types.ts'
import { KroPath } from '../display/shapes.ts'
import { KroSolidFill } from '../draw/fills.ts'
import { KroPathUtils } from '../draw/path.ts'
import { KroRectangle } from '../draw/values.ts'
import type { Figure, FigureClass, FigureOf } from './figure.ts'

/** The state of a marker that both back ends keep. */
export interface MarkerFigure extends PlatformMarker {
  _type: number
  _bounds: KroRectangle | undefined
  _underlay: (Figure & MarkerFigure) | undefined
  getBounds(): KroRectangle | undefined
}

export function markerFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, MarkerFigure> {
  abstract class Marker extends (Shape as FigureClass) {
    declare _type: number
    declare _bounds: KroRectangle | undefined
    declare _defaultScale: number
    declare _underlay: Marker | undefined
    declare _imageUri: string | undefined

    override _Init(type: any, id?: any, kind?: 'path' | 'g'): void {
      super._Init(id, kind ?? (type === KroMarker.IMAGE ? 'image' : 'path'))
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
      if (this._type === KroMarker.IMAGE) this._showImage(KroMarker.IMAGE_SOURCE)
      else if (definition) this._drawDefinition(definition as KroShape)
      else this._set('d', markerOutline(this._type, this._bounds))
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
      this._set('href', uri)
    }

    getUnderlay(): Marker | undefined {
      return this._underlay
    }

    setUnderlay(type: number, color: string, alpha: number): void {
      const underlay = new (this.constructor as new (type: number) => Marker)(type)
      underlay.setObj(this._obj)
      underlay.setFill(new KroSolidFill(color, alpha))
      underlay._set('d', underlayOutline(type, this._bounds!, this._type === KroMarker.HUMAN))
      this._underlay = underlay
    }

    /** Scales the definition to the bounds and centres it. A definition without a size is not drawn. */
    _drawDefinition(definition: KroShape): void {
      const context = this._getContext()
      const box = KroDisplayableUtils._getDimForced(context, definition)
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
        this._set('d', scaled(KroMarkerDef.HUMAN_CMDS))
      } else if (definition instanceof KroPath) {
        this._set('d', scaled(definition.getCmds()))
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
  return Marker as FigureClass as FigureOf<Base, MarkerFigure>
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
