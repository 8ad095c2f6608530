import type { KroXmlNode } from '../browser/xml.ts'
import { KroObj } from '../core/obj.ts'
import { KroClipPath } from '../draw/clip-path.ts'
import { KroSolidFill } from '../draw/fills.ts'
import { KroMath } from '../draw/math.ts'
import { readNumbers } from '../draw/path.ts'
import { KroSolidStroke } from '../draw/strokes.ts'
import { KroMatrix } from '../draw/values.ts'
import { KroContainer, KroShape } from './container.ts'
import type { KroContext } from './context.ts'
import { KroCSSStyle } from './css-style.ts'
import type { KroDisplayable } from './displayable.ts'
import { KroCircle, KroImage, KroOval, KroPath, KroRect } from './shapes.ts'
import { KroText } from './text.ts'

/** Converts a subset of SVG to display objects, which all back ends can show. */
export const KroShapeUtils = {
  /** `fileName` distinguishes clip paths that have the same id in two drawings of a page. */
  convertSvg(parent: KroContainer, fileName: string, root: KroXmlNode): void {
    KroShapeUtils.convertBasemapSvg(parent, fileName, root)
  },

  /** Like `convertSvg`, but also adds objects whose id contains "KRO_" to `areaShapes`. */
  convertBasemapSvg(
    parent: KroContainer,
    fileName: string,
    root: KroXmlNode,
    areaShapes?: Record<string, KroDisplayable>,
  ): void {
    const drawing: Drawing = {
      context: parent.getContext(),
      fileName,
      elements: new Map(),
      clipPaths: new Map(),
      open: new Set(),
      areaShapes,
    }
    for (const element of root.getChildNodes()) {
      if (element.getName() === 'defs') readDefinitions(drawing, element)
      else parent.addChild(convert(drawing, element))
    }
  },

  /** Returns the outline of the shape and its children, without fill and stroke. */
  getShapeOutline(shape?: KroDisplayable): KroShape | undefined {
    const outline = shape && outlineOf(shape)
    if (outline) for (const child of shape._getChildren() ?? []) outline.addChild(outlineOf(child))
    return outline
  },
}
KroObj.createSubclass(KroShapeUtils, KroObj, 'KroShapeUtils')

interface Drawing {
  context: KroContext
  fileName: string
  /** The elements that a "use" can reference: definitions, and everything converted so far. */
  elements: Map<string, KroXmlNode>
  clipPaths: Map<string, KroClipPath>
  /** The elements that are being converted. A "use" of one of them would never end. */
  open: Set<KroXmlNode>
  areaShapes: Record<string, KroDisplayable> | undefined
}

function readDefinitions(drawing: Drawing, definitions: KroXmlNode): void {
  for (const element of definitions.getChildNodes()) {
    const id = element.getAttribute('id') ?? ''
    if (element.getName() === 'clipPath')
      drawing.clipPaths.set(id, readClipPath(drawing.fileName + id, element))
    else drawing.elements.set(id, element)
  }
}

function readClipPath(id: string, element: KroXmlNode): KroClipPath {
  const clipPath = new KroClipPath(id)
  for (const region of element.getChildNodes()) {
    const get = (name: string) => region.getAttribute(name)
    switch (region.getName()) {
      case 'rect':
        clipPath.addRect(get('x'), get('y'), get('width'), get('height'), get('rx'), get('ry'))
        break
      case 'path':
        clipPath.addPath(get('d') ?? '')
        break
      case 'polygon':
        clipPath.addPolygon(get('points') ?? '')
        break
      case 'circle':
        clipPath.addCircle(get('cx'), get('cy'), get('r'))
        break
      case 'ellipse':
        clipPath.addEllipse(get('cx'), get('cy'), get('rx'), get('ry'))
        break
    }
  }
  return clipPath
}

/** Converts an element with its descendants. */
function convert(drawing: Drawing, element: KroXmlNode): KroContainer | undefined {
  const id = element.getAttribute('id')
  if (id) drawing.elements.set(id, element)
  drawing.open.add(element)
  const obj = makeObject(drawing, element, id)
  if (obj) {
    if (obj instanceof KroShape) applyStyle(obj, element.getAttribute('style'))
    applyTransform(obj, element)
    for (const child of element.getChildNodes()) obj.addChild(convert(drawing, child))
    if (id?.includes('KRO_') && drawing.areaShapes) drawing.areaShapes[id] = obj
  }
  drawing.open.delete(element)
  return obj
}

function makeObject(drawing: Drawing, element: KroXmlNode, id?: string): KroContainer | undefined {
  const { context } = drawing
  const get = (name: string) => element.getAttribute(name)
  const [x, y, w, h] = ['x', 'y', 'width', 'height'].map(name => numberOf(element, name))
  switch (element.getName()) {
    case 'path':
      return new KroPath(context, get('d'), id)
    case 'rect':
      return new KroRect(context, x, y, w, h, id)
    case 'circle':
      return new KroCircle(
        context,
        numberOf(element, 'cx'),
        numberOf(element, 'cy'),
        numberOf(element, 'r'),
        id,
      )
    case 'image':
      return new KroImage(context, get('xlink:href'), x, y, w, h, id)
    case 'text': {
      const text = new KroText(context, element.getTextContent(), x, y, id)
      text.alignBaseline()
      return text
    }
    case 'g':
      return new KroContainer(context, id)
    case 'use':
      return makeCopy(drawing, element, id)
  }
  console.log(`SVG element of type ${element.getName()} is not currently handled`)
  return undefined
}

/** Returns a container with a new copy of the element that a "use" references, or undefined if that is unknown. */
function makeCopy(drawing: Drawing, use: KroXmlNode, id?: string): KroContainer | undefined {
  const target = drawing.elements.get(use.getAttribute('xlink:href')?.slice(1) ?? '')
  const copy = target && !drawing.open.has(target) ? convert(drawing, target) : undefined
  if (!copy) return undefined
  const clipPath = drawing.clipPaths.get(
    /^url\(#(.*)\)$/.exec(use.getAttribute('clip-path') ?? '')?.[1] ?? '',
  )
  if (clipPath) copy.setClipPath(clipPath)
  const container = new KroContainer(drawing.context, id)
  container.addChild(copy)
  return container
}

function applyStyle(shape: KroShape, inlineStyle?: string): void {
  const style = new KroCSSStyle(inlineStyle)
  const opacity = Number.parseFloat(style.getStyle('opacity') ?? '1')
  const fill = style.getStyle('fill')
  const stroke = style.getStyle('stroke')
  if (fill) shape.setFill(new KroSolidFill(fill, opacity))
  if (stroke) shape.setStroke(new KroSolidStroke(stroke, opacity, Number(style.getStyle('stroke-width'))))
}

/** The last transform in the list is applied first, and the position of a "use" even before that. */
function applyTransform(obj: KroDisplayable, element: KroXmlNode): void {
  const matrix = new KroMatrix(obj.getContext())
  if (element.getName() === 'use') {
    matrix.translate(numberOf(element, 'x') ?? 0, numberOf(element, 'y') ?? 0)
  }
  const transforms = element.getAttribute('transform')?.matchAll(/(\w+)\s*\(([^)]*)\)/g) ?? []
  for (const [, name, args] of [...transforms].reverse()) addTransform(matrix, name!, readNumbers(args!))
  if (!matrix.isIdentity()) obj.setMatrix(matrix)
}

function addTransform(matrix: KroMatrix, name: string, numbers: number[]): void {
  const [first = 0, second] = numbers
  const rads = KroMath.degreesToRads(first)
  switch (name) {
    case 'matrix': {
      const [a, b, c, d, tx, ty] = numbers
      if (ty !== undefined) matrix.concat(new KroMatrix(undefined, a, c, b, d, tx, ty))
      break
    }
    case 'translate':
      matrix.translate(first, second ?? 0)
      break
    case 'scale':
      if (numbers.length > 0) matrix.scale(first, second ?? first)
      break
    case 'rotate': {
      const [, cx = 0, cy = 0] = numbers
      matrix.translate(-cx, -cy)
      matrix.rotate(rads)
      matrix.translate(cx, cy)
      break
    }
    case 'skewX':
      matrix.skew(rads, 0)
      break
    case 'skewY':
      matrix.skew(0, rads)
      break
  }
}

/** Returns undefined if the attribute is missing or not a number. */
function numberOf(element: KroXmlNode, name: string): number | undefined {
  return readNumbers(element.getAttribute(name) ?? '')[0]
}

/** Returns undefined for anything but paths, circles and rectangles, such as markers and ovals. */
function outlineOf(shape: KroDisplayable): KroShape | undefined {
  const context = shape.getContext()
  if (shape instanceof KroPath) return new KroPath(context, shape.getCmds(), shape.getId())
  if (shape instanceof KroRect) {
    return new KroRect(context, shape.getX(), shape.getY(), shape.getWidth(), shape.getHeight())
  }
  if (shape instanceof KroCircle && !(shape instanceof KroOval)) {
    return new KroCircle(context, shape.getCx(), shape.getCy(), shape.getRadius(), shape.getId())
  }
  return undefined
}
