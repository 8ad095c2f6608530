import type { KroXmlNode } from '../browser/xml.ts'
import type { KroContext } from '../core/context.ts'
import { KroObj } from '../core/obj.ts'
import { KroContainer, type KroShape, type KroStage } from '../display/container.ts'
import { KroDisplayableUtils } from '../display/displayable-utils.ts'
import type { ArcClosure } from '../display/platform-object.ts'
import { KroArc, KroCircle, KroLine, KroPath, KroPolygon, KroPolyline, KroRect } from '../display/shapes.ts'
import {
  type KroFill,
  KroLinearGradientFill,
  KroPatternFill,
  KroRadialGradientFill,
  KroSolidFill,
} from './fills.ts'
import type { GradientBounds } from './gradient.ts'
import { KroPropMap } from './props.ts'
import { KroSolidStroke } from './strokes.ts'
import { KroRectangle } from './values.ts'

/**
 * A class of property maps with a getter and a setter for each key. Values are texts as far as they come from
 * XML, and whatever a caller sets.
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
  /** The id of a gradient among the elements. */
  FillGradient: 'fg',
}

/** One part of a marker, "p" for a path, or a gradient, "g", that parts are filled with. */
export class KroMarkerDefElem extends withAccessors({
  ...PAINT_KEYS,
  /** The name of the element. */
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
  /** Where there is no radius the larger of these counts. */
  GradRadiusX: 'rx',
  GradRadiusY: 'ry',
}) {
  constructor() {
    super()
    if (new.target === KroMarkerDefElem) this.Init()
  }

  /** Parted at every comma, so a colour must hold none. */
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

  /** A standing person. */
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

  /** The box that the definition says it fills, if any. */
  getDimensions(): KroRectangle | undefined {
    if (this.getProperty('dw') == null || this.getProperty('dh') == null) return undefined
    const [x, y, w, h] = ['dx', 'dy', 'dw', 'dh'].map(name => this.getFloatProp(name))
    return new KroRectangle(x, y, w, h)
  }
}
KroObj.createSubclass(KroMarkerDef, KroPropMap, 'KroMarkerDef')

/** The templates of each drawing by marker id. They are never shown: markers copy them. */
const templates = new WeakMap<KroStage, Map<string, KroContainer>>()

export const KroMarkerUtils = {
  /** Reads a definition and keeps a template for its id, unless the drawing has one. */
  createMarkerDef(context: KroContext, node: KroXmlNode): KroMarkerDef {
    const definition = new KroMarkerDef()
    definition.setProperties(node.getAttributes())
    for (const child of node.getChildNodes()) {
      const source = (child.getName() === 'fillDef' && child.getFirstChild()) || child
      const element = new KroMarkerDefElem()
      element.setProperties(source.getAttributes())
      element.setShape(source.getName())
      definition.addElement(element)
    }
    KroMarkerUtils._addMarkerDef(context, definition)
    return definition
  },

  _addMarkerDef(context: KroContext, definition: KroMarkerDef): void {
    const id = definition.getId() ?? ''
    const list = KroMarkerUtils.getMarkerList(context)
    const template = list.has(id) ? undefined : KroMarkerUtils.createMultiPaths(context, definition, id)
    if (!template) return
    template.setId(`custom${id}`)
    list.set(id, template)
    const box = definition.getDimensions()
    if (box) KroDisplayableUtils._setDimForced(template, box)
  },

  getMarkerList(context: KroContext): Map<string, KroContainer> {
    const stage = context.getStage()
    const list = templates.get(stage) ?? new Map()
    templates.set(stage, list)
    return list
  },

  clearCached(context: KroContext): void {
    templates.delete(context.getStage())
  },

  getCustomMarkerInfo(context: KroContext, id: string): KroContainer | undefined {
    return KroMarkerUtils.getMarkerList(context).get(id)
  },

  /** The human figure. */
  getBuiltinMarkerInfo(context: KroContext, id: string): KroContainer | undefined {
    const list = KroMarkerUtils.getMarkerList(context)
    if (!list.has(id) && id) {
      const human = new KroPath(context, KroMarkerDef.HUMAN_CMDS, 'kroHuman')
      KroDisplayableUtils._getDimForced(context, human)
      list.set(id, human)
    }
    return list.get(id)
  },

  /** A single part is the template itself; several stand in a container. */
  createMultiPaths(context: KroContext, definition: KroMarkerDef, id: string): KroContainer | undefined {
    const elements = definition.getElements()
    if (elements.length < 2) {
      return elements[0] && KroMarkerUtils.createMarkerShape(context, elements[0], definition, id)
    }
    const container = new KroContainer(context, id)
    elements.forEach((element, i) => {
      container.addChild(KroMarkerUtils.createMarkerShape(context, element, definition, `${id}_${i}`))
    })
    return container
  },

  /** Only paths are drawn. */
  createMarkerShape(
    context: KroContext,
    element: KroMarkerDefElem,
    definition: KroMarkerDef,
    id: string,
  ): KroShape | undefined {
    if (element.getShape() !== KroMarkerDef.MARKER_DEF_PATH) return undefined
    const path = KroMarkerUtils.createPathMarker(context, element, id)
    KroMarkerUtils.setCommonAttrs(element, definition, path)
    return path
  },

  setCommonAttrs(element: KroMarkerDefElem, definition: KroMarkerDef, shape: KroShape): void {
    const fill = fillOf(element, definition)
    if (fill) shape.setFill(fill)
    const width = Number.parseFloat(element.getLineWidth())
    const color = element.getBorderColor()
    if (width || color) shape.setStroke(new KroSolidStroke(color || 'black', 1, width || 1))
  },

  createPathMarker(context: KroContext, element: KroMarkerDefElem, id: string): KroPath {
    return new KroPath(context, element.getData(), id)
  },

  // For elements whose points and angles were set as lists of numbers.

  createRectMarker(context: KroContext, element: KroMarkerDefElem, id: string): KroRect {
    const [x, y, w, h] = element.getPoints()
    return new KroRect(context, x, y, w, h, id)
  },

  createLineMarker(context: KroContext, element: KroMarkerDefElem, id: string): KroLine {
    const [x1, y1, x2, y2] = element.getPoints()
    return new KroLine(context, x1, y1, x2, y2, id)
  },

  createPolygoneMarker(context: KroContext, element: KroMarkerDefElem, id: string): KroPolygon {
    return new KroPolygon(context, element.getPoints(), id)
  },

  createPolylineMarker(context: KroContext, element: KroMarkerDefElem, id: string): KroPolyline {
    return new KroPolyline(context, element.getPoints(), id)
  },

  createCircleMarker(
    context: KroContext,
    element: KroMarkerDefElem,
    id: string,
    kind: string,
  ): KroArc | KroCircle {
    const [cx, cy, rx, ry] = element.getPoints()
    const closure: ArcClosure | undefined = element.getClosureType()
    if (!closure) return new KroCircle(context, cx, cy, rx, id)
    const [start, extent] = element.getAngles() ?? []
    const usedRy = kind === KroMarkerDef.MARKER_DEF_ELLIPSE ? ry : undefined
    return new KroArc(context, cx, cy, rx, usedRy, start, extent, closure, id)
  },
}
KroObj.createSubclass(KroMarkerUtils, KroObj, 'KroMarkerUtils')

/** Any other direction runs from left to right. */
const GRADIENT_ANGLES = new Map([
  ['gdD', -90],
  ['gdD45', -135],
  ['gdD135', -45],
])

/** A pattern counts before a gradient, and that before a colour. */
function fillOf(element: KroMarkerDefElem, definition: KroMarkerDef): KroFill | undefined {
  const color = element.getFillColor()
  if (element.getFillPattern()) return new KroPatternFill(element.getFillPattern(), color)
  if (element.getFillGradient()) return gradientOf(element.getFillGradient(), definition)
  return color ? new KroSolidFill(color) : undefined
}

function gradientOf(id: string, definition: KroMarkerDef): KroFill {
  const gradient = definition.getElements().find(other => other.getShape() === 'g' && other.getId() === id)
  if (!gradient) return new KroLinearGradientFill(0, ['#000', '#fff'])
  const colors = gradient.getGradColors()
  const stops = gradient.getGradStops()
  const bounds = gradient.getGradBounds()
  if (gradient.getGradDir() !== 'gdR') {
    const angle = GRADIENT_ANGLES.get(gradient.getGradDir())
    return new KroLinearGradientFill(angle, colors, undefined, stops, bounds)
  }
  const [cx = 0, cy = 0, r, rx = 0, ry = 0] = ['cx', 'cy', 'r', 'rx', 'ry'].map(name =>
    gradient.getFloatProp(name),
  )
  return new KroRadialGradientFill(colors, undefined, stops, cx, cy, r ?? Math.max(rx, ry), bounds)
}
