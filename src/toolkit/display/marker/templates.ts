import type { KroXmlNode } from '../../browser/xml.ts'
import { KroObj } from '../../core/obj.ts'
import {
  type KroFill,
  KroLinearGradientFill,
  KroPatternFill,
  KroRadialGradientFill,
  KroSolidFill,
} from '../../draw/fills.ts'
import { KroSolidStroke } from '../../draw/strokes.ts'
import { KroContainer, type KroShape, type KroStage } from '../container.ts'
import type { KroContext } from '../context.ts'
import { KroDisplayableUtils } from '../displayable-utils.ts'
import type { ArcClosure } from '../platform-types.ts'
import { KroArc, KroCircle, KroLine, KroPath, KroPolygon, KroPolyline, KroRect } from '../shapes.ts'
import { KroMarkerDef, KroMarkerDefElem } from './definitions.ts'

/** The templates of each drawing by marker id. They are never shown themselves: markers are copies of them. */
const templates = new WeakMap<KroStage, Map<string, KroContainer>>()

export const KroMarkerUtils = {
  /** Parses a definition, and creates a template for its id unless the drawing already has one. */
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

  /** The only built-in template is the human figure. */
  getBuiltinMarkerInfo(context: KroContext, id: string): KroContainer | undefined {
    const list = KroMarkerUtils.getMarkerList(context)
    if (!list.has(id) && id) {
      const human = new KroPath(context, KroMarkerDef.HUMAN_CMDS, 'kroHuman')
      KroDisplayableUtils._getDimForced(context, human)
      list.set(id, human)
    }
    return list.get(id)
  },

  /** A single part becomes the template itself. Several parts are put in a container. */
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

  /** Supports only paths. */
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

  // The functions below are for elements whose points and angles were set as lists of numbers.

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

/** Any other direction means from left to right. */
const GRADIENT_ANGLES = new Map([
  ['gdD', -90],
  ['gdD45', -135],
  ['gdD135', -45],
])

/** A pattern takes precedence over a gradient, and a gradient over a colour. */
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
