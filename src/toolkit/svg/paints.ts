import {
  type KroFill,
  KroGradientFill,
  KroGradientStroke,
  KroImageFill,
  KroPatternFill,
  KroSolidFill,
  KroSolidStroke,
  type KroStroke,
  type KroSvgContext,
} from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'
import { referenceTo } from './elements.ts'
import { KroSvgGradientUtils } from './gradients.ts'
import { KroSvgImageFillUtils, KroSvgPatternFillUtils } from './patterns.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

type Paint = KroFill | KroStroke

interface Definition {
  elem: SVGElement
  users: number
}

/** The definitions of the paints in use, by drawing. */
const definitions = new WeakMap<KroSvgContext, Map<Paint, Definition>>()

/**
 * Adds a user of a paint. Returns the reference to its definition, which is created for the first user, or undefined
 * for a plain colour.
 */
export function claimPaint(paint: Paint, user: KroSvgDisplayable): string | undefined {
  if (!needsDefinition(paint)) return undefined
  const context = user._getHome()
  const paints = definitions.get(context) ?? new Map<Paint, Definition>()
  definitions.set(context, paints)
  const definition = paints.get(paint) ?? define(paint, context)
  paints.set(paint, definition)
  definition.users++
  return referenceTo(definition.elem.id)
}

/** Removes a user of a paint. The definition is removed with its last user. */
export function releasePaint(paint: Paint, user: KroSvgDisplayable): void {
  if (!needsDefinition(paint)) return
  const paints = definitions.get(user._getHome())
  const definition = paints?.get(paint)
  if (!definition || --definition.users > 0) return
  definition.elem.remove()
  paints!.delete(paint)
  if (definition.elem.id === paint.getId()) named.delete(paint)
}

type DefinedPaint = KroGradientFill | KroGradientStroke | KroImageFill | KroPatternFill

function needsDefinition(paint: Paint): paint is DefinedPaint {
  // Most paints are colours, so these are checked first.
  if (paint instanceof KroSolidFill || paint instanceof KroSolidStroke) return false
  return (
    paint instanceof KroGradientFill ||
    paint instanceof KroGradientStroke ||
    paint instanceof KroImageFill ||
    paint instanceof KroPatternFill
  )
}

/**
 * The paints whose id is used by a definition. References apply to the whole page, and a definition in a hidden drawing
 * paints nothing. So a second drawing with the same paint uses another id for its definition.
 */
const named = new WeakSet<Paint>()

/** The paint keeps its id from now on. */
function define(paint: DefinedPaint, context: KroSvgContext): Definition {
  const id = paint.getId() || KroSvgShapeUtils.getUniqueId(paint instanceof KroPatternFill ? 'pat' : 'Gr')
  paint.setId(id)
  const elem = createElem(paint, named.has(paint) ? KroSvgShapeUtils.getUniqueId(`${id}_`) : id)
  named.add(paint)
  context.appendDefs(elem)
  return { elem, users: 0 }
}

function createElem(paint: DefinedPaint, id: string): SVGElement {
  if (paint instanceof KroImageFill) return KroSvgImageFillUtils.createElem(paint, id)
  if (paint instanceof KroPatternFill) return KroSvgPatternFillUtils.createElem(paint, id)
  return KroSvgGradientUtils.createElem(paint, id)
}
