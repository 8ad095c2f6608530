import type { Id } from '#chart'
import { getTextValue, isValueTrue, modes, type ZovNode } from '#page'
import { KroMath, KroNumberText } from '#toolkit'

/**
 * Reads attributes as the tag or the model gives them. A null from the model is left out, so that the default applies,
 * and so is an expression in a preview.
 */
export function readGiven<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  return read(node, names, value =>
    modes.dtmode && String(value).includes('#{') ? undefined : (value ?? undefined),
  )
}

/** Like `readGiven`, but also leaves out empty texts. */
export function readFilled<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  const given = readGiven(node, ...names)
  for (const name of names) if (given[name] === '') delete given[name]
  return given
}

/** Reads texts, without the empty ones. A preview shows their expressions. */
export function readTexts<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  return read(node, names, value => value || undefined)
}

export function readNumbers<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  return read(node, names, toNumber)
}

export function readFlags<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  return read(node, names, value => (value === undefined || value === null ? undefined : isValueTrue(value)))
}

/** Leaves out missing values, because the toolkit would take undefined for a value. */
function read<Name extends string, Value>(
  node: ZovNode,
  names: readonly Name[],
  convert: (value: any) => Value | undefined,
): { [Key in Name]?: Value } {
  const values: { [Key in Name]?: Value } = {}
  for (const name of names) {
    // There may be thousands of data items, which have only a few of these attributes.
    const value = node.isAttributeDefined(name) ? convert(node.getAttribute(name)) : undefined
    if (value !== undefined && !(/color$/i.test(name) && isNoColor(value))) values[name] = value
  }
  return values
}

/** Whether a value is not a valid colour. Colours may come from the data; for invalid ones, the default applies. */
export function isNoColor(value: unknown): boolean {
  return !!value && value !== 'none' && !CSS.supports('color', String(value))
}

/** Converts a value from the data to the name that users see. Returns undefined for null, but 0 and false have names. */
export function toName(value: unknown): string | undefined {
  if (typeof value === 'number') return KroNumberText.writeName(value)
  return value === undefined || value === null ? undefined : getTextValue(value)
}

/** Reads the text that describes a drawing, or something in it, in tooltips and to screen readers. */
export function readDescription(node: ZovNode): string | undefined {
  return toDescription(node.getAttribute('shortDesc'))
}

/** Unlike a name, a description need not differ from all others, so fractions are rounded. */
export function toDescription(value: unknown): string | undefined {
  return (typeof value === 'number' ? KroNumberText.writeGiven(value) : toName(value)) || undefined
}

/** Converts a value from the data to the id of a series or group. Dates are objects, so their name is the id. */
export function toId(value: unknown): Id | undefined {
  return typeof value === 'object' ? toName(value) : (value as Id | undefined)
}

/** Converts a value to a number. Returns undefined if it is not one. An empty text stands for no value, not for 0. */
export function toNumber(value: unknown): number | undefined {
  return KroMath.numberIn(typeof value === 'boolean' ? Number(value) : value)
}

/** Returns the first child tag of each name, if there is one. */
export function findParts<Name extends string>(
  node: ZovNode,
  ...names: readonly Name[]
): { [Key in Name]?: ZovNode } {
  const parts: { [Key in Name]?: ZovNode } = {}
  for (const child of node.getChildren()) {
    const name = child.getTag().getName() as Name
    if (names.includes(name)) parts[name] ??= child
  }
  return parts
}

/**
 * Returns all child tags with a name, or those of one row. Leaves out tags that are hidden or still waiting for values.
 * For an iterator, returns the tags of each of its rows.
 */
export function findAllParts(node: ZovNode, name: string, rowKey?: string): ZovNode[] {
  return node.getRenderedChildren(null, rowKey).filter(child => child.getTag().getName() === name)
}

/** Returns the converter of the number or date-time tag inside a node, which formats the node's values. */
export function readConverter(node: ZovNode | undefined) {
  const converter = node?.getConverter()
  return converter ? { converter } : {}
}
