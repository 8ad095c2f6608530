import { isValueTrue, modes, type ZovNode } from '#page'

/**
 * What the tag or the model says of these attributes. A null of the model says nothing, and leaves the default; so does
 * an expression in a preview.
 */
export function readGiven<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  return read(node, names, value =>
    modes.dtmode && String(value).includes('#{') ? undefined : (value ?? undefined),
  )
}

/** The same where an empty text says nothing either. */
export function readFilled<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  const given = readGiven(node, ...names)
  for (const name of names) if (given[name] === '') delete given[name]
  return given
}

/** The same for texts, which say nothing when they are empty. A preview shows their expressions. */
export function readTexts<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  return read(node, names, value => value || undefined)
}

export function readNumbers<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  return read(node, names, toNumber)
}

export function readFlags<Name extends string>(node: ZovNode, ...names: readonly Name[]) {
  return read(node, names, value => (value === undefined || value === null ? undefined : isValueTrue(value)))
}

/** Leaves out what is absent: the toolkit would take it for a value. */
function read<Name extends string, Value>(
  node: ZovNode,
  names: readonly Name[],
  convert: (value: any) => Value | undefined,
): { [Key in Name]?: Value } {
  const values: { [Key in Name]?: Value } = {}
  for (const name of names) {
    // Thousands of data items have few of the many attributes that there are.
    const value = node.isAttributeDefined(name) ? convert(node.getAttribute(name)) : undefined
    if (value !== undefined && !(/color$/i.test(name) && isNoColor(value))) values[name] = value
  }
  return values
}

/** Colours may come from the data. What is none leaves the default. */
export function isNoColor(value: unknown): boolean {
  return !!value && value !== 'none' && !CSS.supports('color', String(value))
}

/** The number that a value is or reads as, absent when it is none. */
export function toNumber(value: unknown): number | undefined {
  const number = value === undefined || value === null ? Number.NaN : Number(value)
  return Number.isNaN(number) ? undefined : number
}

/** The first child tag of each name, as far as there is one. */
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
 * All child tags of a name, or those that a row has, but for what the page hides and what still waits for values. An
 * iterator has one for each of its rows.
 */
export function findAllParts(node: ZovNode, name: string, rowKey?: string): ZovNode[] {
  return node.getRenderedChildren(null, rowKey).filter(child => child.getTag().getName() === name)
}

/** The converter of the number or date-time tag inside a node writes the values that the node is for. */
export function readConverter(node: ZovNode | undefined) {
  const converter = node?.getConverter()
  return converter ? { converter } : {}
}
