import { type ClipRegion, type KroClipPath, KroObj, type KroSvgContext, KroSvgUtils } from '#toolkit'
import { type Attributes, setAttributes } from './elements.ts'

let lastId = 0

export const KroSvgShapeUtils = {
  createElement<Name extends keyof SVGElementTagNameMap>(
    name: Name,
    id?: string,
  ): SVGElementTagNameMap[Name] {
    const elem = document.createElementNS(KroSvgUtils.SVG_NS, name) as SVGElementTagNameMap[Name]
    if (id) elem.id = id
    return elem
  },

  /** No two are the same on a page. */
  getUniqueId(prefix?: string): string {
    return `${prefix || '$'}${lastId++}`
  },

  /** A flat list of x and y as the text of an attribute. */
  convertPointsArray(points: readonly number[]): string {
    return points.join(' ')
  },

  /**
   * Defines the clip path in the drawing, in place of any other one with its id, and answers whether it can be
   * used: it needs an id and a region.
   */
  addClipPath(clipPath: KroClipPath, context: KroSvgContext): boolean {
    const id = clipPath.getId()
    const regions = clipPath.getRegions().filter(region => !!region)
    if (!id || regions.length === 0) return false
    if (context.hasClipPath(id, clipPath)) return true
    KroSvgShapeUtils.removeClipPath(id, context)
    const definition = KroSvgShapeUtils.createElement('clipPath', id)
    for (const region of regions) definition.append(...regionElements(region))
    context.appendDefs(definition)
    context.storeClipPath(id, clipPath)
    return true
  },

  removeClipPath(id: string, context: KroSvgContext): void {
    for (const definition of context.getDefs().children) {
      if (definition.id === id) definition.remove()
    }
    context.storeClipPath(id)
  },
}
KroObj.createSubclass(KroSvgShapeUtils, KroObj, 'KroSvgShapeUtils')

/** None for a region of an unknown kind. */
function regionElements(region: ClipRegion): SVGElement[] {
  const name = REGION_ELEMENTS[region.type]
  if (!name) return []
  const elem = KroSvgShapeUtils.createElement(name)
  setAttributes(elem, attributesOf(region))
  return [elem]
}

const REGION_ELEMENTS = { 1: 'rect', 2: 'path', 3: 'polygon', 4: 'ellipse', 5: 'circle' } as const

function attributesOf(region: ClipRegion): Attributes {
  if (region.type !== 1) {
    const { type, ...attributes } = region
    return attributes
  }
  const { x, y, w, h, rx, ry } = region
  return { x, y, width: w, height: h, rx: rx || undefined, ry: ry || undefined }
}
