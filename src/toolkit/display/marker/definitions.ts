import { KroObj } from '../../core/obj.ts'
import type { GradientBounds } from '../../draw/gradient.ts'
import { KroRectangle } from '../../draw/values.ts'
import { KroPropMap } from './props.ts'

/**
 * Returns a class of property maps with a getter and a setter for each key. Values from XML are strings, but callers
 * can set any type.
 */
function withAccessors<Keys extends Record<string, string>>(keys: Keys) {
  type Accessors = { [Name in keyof Keys & string as `get${Name}`]: () => any } & {
    [Name in keyof Keys & string as `set${Name}`]: (value: unknown) => void
  }
  class Accessible extends KroPropMap {}
  for (const [name, key] of Object.entries(keys)) {
    Object.assign(Accessible.prototype, {
      [`get${name}`](this: KroPropMap) {
        return this.getProperty(key)
      },
      [`set${name}`](this: KroPropMap, value: unknown) {
        this.setProperty(key, value)
      },
    })
  }
  return Accessible as unknown as new () => KroPropMap & Accessors
}

const PAINT_KEYS = {
  BorderColor: 'bc',
  LineWidth: 'lw',
  FillColor: 'fc',
  FillPattern: 'fp',
  /** The id of a gradient element. */
  FillGradient: 'fg',
}

/** A part of a marker, such as a path ("p"), or a gradient ("g") that fills parts. */
export class KroMarkerDefElem extends withAccessors({
  ...PAINT_KEYS,
  /** The tag name. */
  Shape: 'shape',
  /** Path data. */
  Data: 'd',
  Points: 'p',
  Transform: 'transform',
  /** Start and extent of an arc. */
  Angles: 'ang',
  ClosureType: 'ct',
  GradDir: 'dir',
  GradCx: 'cx',
  GradCy: 'cy',
  GradRadius: 'r',
  /** Without a radius, the larger of these is used. */
  GradRadiusX: 'rx',
  GradRadiusY: 'ry',
}) {
  constructor() {
    super()
    if (new.target === KroMarkerDefElem) this.Init()
  }

  /** Splits at every comma, so the colours must not contain any. */
  getGradColors(): string[] | undefined {
    return this.getStringProp('c')?.split(',')
  }

  getGradStops(): number[] | undefined {
    return this._numbers('p')
  }

  getGradBounds(): GradientBounds | undefined {
    return this._numbers('b') as GradientBounds | undefined
  }

  _numbers(key: string): number[] | undefined {
    return this.getStringProp(key)?.split(',').map(Number.parseFloat)
  }
}
KroObj.createSubclass(KroMarkerDefElem, KroPropMap, 'KroMarkerDefElem')

export class KroMarkerDef extends withAccessors(PAINT_KEYS) {
  static readonly MARKER_DEF = 'markerDef'

  static readonly MARKER_DEF_CIRCLE = 'c'
  static readonly MARKER_DEF_ELLIPSE = 'o'
  static readonly MARKER_DEF_LINE = 'l'
  static readonly MARKER_DEF_PATH = 'p'
  static readonly MARKER_DEF_POLYGON = 'pg'
  static readonly MARKER_DEF_POLYLINE = 'pl'
  static readonly MARKER_DEF_RECT = 'r'

  /** The outline of a standing person. */
  static readonly HUMAN_CMDS =
    'M 38.07,36.467856 q 13.414,0 13.414,-13.406 l 0,-9.258 q 0,-13.4039999 -13.414,' +
    '-13.4039999 -13.414,0 -13.414,13.4039999 l 0,9.258 q 0,13.406 13.414,13.406 l 0,0 z m 16.219,7.275 -32.435999,' +
    '0 q -10.139552,0 -15.9400009,7.443875 Q 0.5,58.133383 0.5,69.156856 l 0,54.396004 12.746001,0 0,-51.609004 q 0,' +
    '-2.824 0.793,-2.824 0.742,0 0.742,2.709 l 0,124.267994 q 0,2.82401 2.823999,2.82401 l 12.531,0 q 2.824,0 2.824,' +
    '-2.824 l 0,-66.25 10.219,0 0,66.25 q 0,2.824 2.824,2.824 l 12.528,0 q 2.825,0 2.825,-2.824 l 0,-124.268004 q 0,' +
    '-2.709 0.839,-2.709 0.792,0 0.792,2.824 l 0,51.609004 12.65,0 0,-54.396004 Q 75.6386,58.132927 70.227626,' +
    '51.186731 64.428999,43.742856 54.289,43.742856 l 0,0 z'

  constructor() {
    super()
    if (new.target === KroMarkerDef) this.Init()
  }

  getElements(): KroMarkerDefElem[] {
    return (this.getProperty('elements') as KroMarkerDefElem[]) ?? []
  }

  addElement(element: KroMarkerDefElem): void {
    this.setProperty('elements', [...this.getElements(), element])
  }

  /** Returns the box that the definition declares, if any. */
  getDimensions(): KroRectangle | undefined {
    if (this.getProperty('dw') == null || this.getProperty('dh') == null) return undefined
    const [x, y, w, h] = ['dx', 'dy', 'dw', 'dh'].map(name => this.getFloatProp(name))
    return new KroRectangle(x, y, w, h)
  }
}
KroObj.createSubclass(KroMarkerDef, KroPropMap, 'KroMarkerDef')
