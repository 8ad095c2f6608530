import type {
  ArcArgs,
  ArcClosure,
  PlatformArc,
  PlatformCircle,
  PlatformImage,
  PlatformLine,
  PlatformOval,
  PlatformPath,
  PlatformPolygon,
  PlatformRect,
} from '../display/platform-types.ts'
import { arcOutline } from '../draw/arc-outline.ts'
import { KroPathUtils, type PathCommands } from '../draw/path.ts'
import { KroPoint } from '../draw/values.ts'
import { type FigureClass, type FigureOf, withGeometry } from './figure.ts'

const BOX = { X: 'x', Y: 'y', Width: 'width', Height: 'height' }
const CENTER = { Cx: 'cx', Cy: 'cy' }
const RADII = { Rx: 'rx', Ry: 'ry' }

export function rectFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, PlatformRect> {
  abstract class Rect extends withGeometry(Shape, { ...BOX, ...RADII }) {
    override _Init(x: any, y: any, w: any, h: any, id?: any): void {
      super._Init(id, 'rect')
      this.setX(x)
      this.setY(y)
      this.setWidth(w)
      this.setHeight(h)
    }
  }
  return Rect as FigureClass as FigureOf<Base, PlatformRect>
}

export function circleFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, PlatformCircle> {
  abstract class Circle extends withGeometry(Shape, { ...CENTER, Radius: 'r' }) {
    override _Init(cx: any, cy: any, r: any, id?: any): void {
      super._Init(id, 'circle')
      this.setCx(cx)
      this.setCy(cy)
      this.setRadius(r)
    }
  }
  return Circle as FigureClass as FigureOf<Base, PlatformCircle>
}

export function ovalFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, PlatformOval> {
  abstract class Oval extends withGeometry(Shape, { ...CENTER, ...RADII }) {
    override _Init(cx: any, cy: any, rx: any, ry: any, id?: any): void {
      super._Init(id, 'ellipse')
      this.setCx(cx)
      this.setCy(cy)
      this.setRx(rx)
      this.setRy(ry)
    }

    getRadius(): undefined {
      return undefined
    }

    setRadius(r: number): void {
      this.setRx(r)
      this.setRy(r)
    }
  }
  return Oval as FigureClass as FigureOf<Base, PlatformOval>
}

export function lineFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, PlatformLine> {
  abstract class Line extends withGeometry(Shape, { X1: 'x1', Y1: 'y1', X2: 'x2', Y2: 'y2' }) {
    override _Init(x1: any, y1: any, x2: any, y2: any, id?: any): void {
      super._Init(id, 'line')
      this.setX1(x1)
      this.setY1(y1)
      this.setX2(x2)
      this.setY2(y2)
    }
  }
  return Line as FigureClass as FigureOf<Base, PlatformLine>
}

export function imageFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, PlatformImage> {
  abstract class Image extends withGeometry(Shape, { ...BOX, Src: 'href' }) {
    override _Init(src: any, x: any, y: any, w: any, h: any, id?: any): void {
      super._Init(id, 'image')
      this.setSrc(src)
      this.setPos(x, y)
      this.setWidth(w)
      this.setHeight(h)
    }

    getPos(): KroPoint {
      return new KroPoint(this.getX(), this.getY())
    }

    setPos(x: number, y: number): void {
      this.setX(x)
      this.setY(y)
    }
  }
  return Image as FigureClass as FigureOf<Base, PlatformImage>
}

export function pathFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, PlatformPath> {
  abstract class Path extends (Shape as FigureClass) {
    declare _sCmds: string | undefined

    override _Init(cmds: any, id?: any): void {
      super._Init(id, 'path')
      if (Array.isArray(cmds)) this.setCommands(cmds)
      else this.setCmds(cmds)
    }

    getCmds(): string | undefined {
      return this._sCmds
    }

    /** Without commands, the outline stays as it is. */
    setCmds(cmds: string | undefined): void {
      this._sCmds = cmds
      if (cmds) this._set('d', cmds)
    }

    getCommands(): PathCommands | undefined {
      return KroPathUtils.createPathArray(this._sCmds)
    }

    setCommands(commands: PathCommands | undefined): void {
      this.setCmds(commands && KroPathUtils.getPathString(commands))
    }
  }
  return Path as FigureClass as FigureOf<Base, PlatformPath>
}

export function polygonFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, PlatformPolygon> {
  abstract class Polygon extends (Shape as FigureClass) {
    declare _arPoints: number[]

    override _Init(points: any, id?: any, kind: 'polygon' | 'polyline' = 'polygon'): void {
      super._Init(id, kind)
      this.setPoints(points ?? [])
    }

    getPoints(): number[] {
      return this._arPoints
    }

    setPoints(points: number[]): void {
      this._arPoints = points
      this._set('points', points)
    }
  }
  return Polygon as FigureClass as FigureOf<Base, PlatformPolygon>
}

export function arcFigure<Base extends FigureClass>(Shape: Base): FigureOf<Base, PlatformArc> {
  abstract class Arc extends (Shape as FigureClass) {
    declare _cx: number
    declare _cy: number
    declare _rx: number
    declare _ry: number
    /** In degrees, anticlockwise. */
    declare _sa: number
    declare _ae: number
    declare _ct: ArcClosure

    override _Init(...[cx, cy, rx, ry, start, extent, closure, id]: ArcArgs): void {
      super._Init(id, 'path')
      this._cx = cx!
      this._cy = cy!
      this._rx = rx!
      this._ry = Number.isFinite(ry) ? ry! : rx!
      this._sa = start || 0
      this._ae = drawableExtent(extent)
      this._ct = closure ?? 'OPEN'
      this._draw()
    }

    getCx(): number {
      return this._cx
    }

    setCx(cx: number): void {
      this._change({ _cx: cx })
    }

    getCy(): number {
      return this._cy
    }

    setCy(cy: number): void {
      this._change({ _cy: cy })
    }

    getRx(): number {
      return this._rx
    }

    setRx(rx: number): void {
      this._change({ _rx: rx })
    }

    getRy(): number {
      return this._ry
    }

    setRy(ry: number): void {
      this._change({ _ry: ry })
    }

    getAngleStart(): number {
      return this._sa
    }

    setAngleStart(degrees: number | undefined): void {
      this._change({ _sa: degrees || 0 })
    }

    getAngleExtent(): number {
      return this._ae
    }

    setAngleExtent(degrees: number | undefined): void {
      this._change({ _ae: drawableExtent(degrees) })
    }

    setArc(start: number | undefined, extent: number | undefined): void {
      this._change({ _sa: start || 0, _ae: drawableExtent(extent) })
    }

    getClosure(): ArcClosure {
      return this._ct
    }

    setClosure(closure: ArcClosure): void {
      this._change({ _ct: closure })
    }

    _change(values: Partial<Pick<Arc, '_cx' | '_cy' | '_rx' | '_ry' | '_sa' | '_ae' | '_ct'>>): void {
      const hasChanged = Object.entries(values).some(([name, value]) => this[name as '_cx'] !== value)
      Object.assign(this, values)
      if (hasChanged) this._draw()
    }

    /** An open arc loses its fill. */
    _draw(): void {
      if (this._ct === 'OPEN') this.setFill(undefined)
      const { _cx, _cy, _rx, _ry } = this
      this._set('d', arcOutline([_cx, _cy], [_rx, _ry], this._sa, this._ae, this._ct))
    }
  }
  return Arc as FigureClass as FigureOf<Base, PlatformArc>
}

/** Browsers draw nothing if the ends of an arc meet, or nearly do, so a full circle is left slightly open. */
function drawableExtent(degrees: number | undefined): number {
  return degrees && degrees <= 360 ? Math.min(degrees, 359.99) : degrees || 0
}
