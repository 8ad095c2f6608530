import { isValueFalse, isValueTrue, modes, type ZovNode } from '#page'

/**
 * What the tag or the model says of these attributes. A null of the model says nothing, and leaves the default; so does
 * an expression in a preview.
 */
export function readGiven<Name extends string>(
  node: ZovNode,
  ...names: readonly Name[]
): { [Key in Name]?: any } {
  return pick(names, name => {
    const value = node.getAttribute(name) ?? undefined
    return modes.dtmode && String(value).includes('#{') ? undefined : value
  })
}

/** The same for texts, which say nothing when they are empty. A preview shows their expressions. */
export function readTexts<Name extends string>(
  node: ZovNode,
  ...names: readonly Name[]
): { [Key in Name]?: any } {
  return pick(names, name => node.getAttribute(name) || undefined)
}

export function readNumbers<Name extends string>(
  node: ZovNode,
  ...names: readonly Name[]
): { [Key in Name]?: number } {
  return pick(names, name => toNumber(node.getAttribute(name)))
}

export function readFlags<Name extends string>(
  node: ZovNode,
  ...names: readonly Name[]
): { [Key in Name]?: boolean } {
  return pick(names, name => {
    const value = node.getAttribute(name)
    return value === undefined || value === null ? undefined : isValueTrue(value)
  })
}

/** The number that a value is or reads as, absent when it is none. */
export function toNumber(value: unknown): number | undefined {
  const number = value === undefined || value === null ? Number.NaN : Number(value)
  return Number.isNaN(number) ? undefined : number
}

/** A data item or a style that the page hides does not count. */
export function isLeftOut(node: ZovNode): boolean {
  return isValueFalse(node.getAttribute('rendered'))
}

/** The first child tag of each name, as far as there is one. */
export function findParts<Name extends string>(
  node: ZovNode,
  ...names: readonly Name[]
): { [Key in Name]?: ZovNode } {
  const children = node.getChildren()
  return pick(names, name => children.find(child => child.getTag().getName() === name))
}

/** The converter of the number or date-time tag inside a node writes the values that the node is for. */
export function readConverter(node: ZovNode | undefined) {
  const converter = node?.getConverter()
  return converter ? { converter } : {}
}

/** Leaves out what is absent: the toolkit would take it for a value. */
function pick<Name extends string, Value>(names: readonly Name[], read: (name: Name) => Value | undefined) {
  const picked: { [Key in Name]?: Value } = {}
  for (const name of names) {
    const value = read(name)
    if (value !== undefined) picked[name] = value
  }
  return picked
}
