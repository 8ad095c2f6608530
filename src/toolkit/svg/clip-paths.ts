import type { ClipRegion, KroClipPath, KroSvgContext } from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'
import { type Attributes, referenceTo, setAttributes } from './elements.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

interface Definition {
  elem: SVGClipPathElement
  users: number
}

/** The clip paths in use in each drawing, by their ids. */
const definitions = new WeakMap<KroSvgContext, Map<string, Definition>>()

/** References apply to the whole page, so a second drawing with the same id uses another one for its definition. */
const takenIds = new Set<string>()

/**
 * Defines the clip path, and replaces any other one with its id in the drawing. Returns undefined if it has no id or no
 * regions.
 */
export function defineClipPath(clipPath: KroClipPath, context: KroSvgContext): Definition | undefined {
  const id = clipPath.getId()
  const regions = clipPath.getRegions()
  if (!id || regions.length === 0) return undefined
  const definition = definitionOf(id, context)
  if (!context.hasClipPath(id, clipPath)) {
    definition.elem.replaceChildren(...regions.flatMap(regionElements))
    context.storeClipPath(id, clipPath)
  }
  return definition
}

/** Adds a user of a clip path, and returns the reference to its definition. */
export function claimClipPath(clipPath: KroClipPath, user: KroSvgDisplayable): string | undefined {
  const definition = defineClipPath(clipPath, user._getHome())
  if (!definition) return undefined
  definition.users++
  return referenceTo(definition.elem.id)
}

/** Removes a user of a clip path. The definition is removed with the last user of its id. */
export function releaseClipPath(clipPath: KroClipPath, user: KroSvgDisplayable): void {
  const context = user._getHome()
  const id = clipPath.getId()!
  const definition = definitions.get(context)?.get(id)
  if (!definition || --definition.users > 0) return
  definition.elem.remove()
  definitions.get(context)!.delete(id)
  takenIds.delete(definition.elem.id)
  context.storeClipPath(id)
}

function definitionOf(id: string, context: KroSvgContext): Definition {
  const drawn = definitions.get(context) ?? new Map<string, Definition>()
  definitions.set(context, drawn)
  const known = drawn.get(id)
  if (known) return known
  const elemId = takenIds.has(id) ? KroSvgShapeUtils.getUniqueId(`${id}_`) : id
  takenIds.add(id)
  const definition = { elem: KroSvgShapeUtils.createElement('clipPath', elemId), users: 0 }
  context.appendDefs(definition.elem)
  drawn.set(id, definition)
  return definition
}

/** Returns no elements for an unknown type. */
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
