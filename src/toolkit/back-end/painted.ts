import { type KroFill, KroSolidFill } from '../draw/fills.ts'
import { KroSolidStroke, type KroStroke } from '../draw/strokes.ts'
import { KroPlatformObject } from './platform-object.ts'

/** Adds a fill and a stroke to a class of a back end. */
export function KroPainted<Base extends abstract new (...args: any[]) => KroPlatformObject>(Container: Base) {
  abstract class Painted extends Container {
    declare _fill: KroFill | undefined
    declare _stroke: KroStroke | undefined
    declare _bHollow: boolean
    /** What the shape had before it became hollow. */
    declare _origFill: KroFill | undefined
    declare _origStroke: KroStroke | undefined

    getFill(): KroFill | undefined {
      return this._fill
    }

    setFill(fill: KroFill | undefined): void {
      this._fill = fill
    }

    getStroke(): KroStroke | undefined {
      return this._stroke
    }

    setStroke(stroke: KroStroke | undefined): void {
      this._stroke = stroke
    }

    isHollow(): boolean {
      return this._bHollow
    }

    /** Toggles the hollow look. The outline has the given colour or that of the fill, or is black if that has none. */
    setHollow(color?: string, strokeWidth = 1): void {
      if (this._bHollow) {
        this.setFill(this._origFill)
        this.setStroke(this._origStroke)
      } else {
        this._origFill = this._fill
        this._origStroke = this._stroke
        this.setFill(new KroSolidFill('#ffffff', KroPlatformObject.HOLLOW_ALPHA))
        this.setStroke(outlineStroke(color, this._origFill, strokeWidth))
      }
      this._bHollow = !this._bHollow
    }
  }
  Object.assign(Painted.prototype, { _bHollow: false })
  return Painted
}

function outlineStroke(color: string | undefined, fill: KroFill | undefined, width: number): KroSolidStroke {
  const source = color ? new KroSolidFill(color) : fill
  if (!(source instanceof KroSolidFill)) return new KroSolidStroke('black', 1, width)
  return new KroSolidStroke(source.getColor(), source.getAlpha(), width)
}
