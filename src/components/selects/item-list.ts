import { constants, isNullMarker } from '#el'
import { getObjectValue, getTextValue, VisitContext, VisitResult, type ZovNode } from '#page'

/** An item of a select: the label that the user reads, and the value that the model receives. */
export interface LabelValue {
  label: unknown
  /** Null for an item that clears the value. */
  value: unknown
  /** Identifies the value, since the model sends each date and each record as a new copy. */
  key: unknown
}

function createItem(label: unknown, value: unknown): LabelValue {
  return { label, value, key: keyOf(value) }
}

/** Properties without a value do not count: the page may have asked only for those of one copy. */
function keyOf(value: unknown): unknown {
  if (Object(value) !== value) return value
  return JSON.stringify(value, (name, part) => (name && isEmpty(part) ? undefined : part))
}

function isEmpty(part: unknown): boolean {
  if (typeof part !== 'object' || Array.isArray(part) || part instanceof Date) return false
  return isNullMarker(part) || Object.values(part ?? {}).every(isEmpty)
}

/** Returns the items that the child tags of a select define, in document order. */
export function getSelectItemLabelValues(select: ZovNode): LabelValue[] {
  const items: LabelValue[] = []
  select.visitChildren(new VisitContext(), (_context, node) => {
    if (!node.isRendered()) return VisitResult.REJECT
    const name = node.getTag().getPrefixedName()
    const value = node.getAttribute('value') ?? null
    if (name === 'zov:selectItem') items.push(createItem(node.getAttribute('label'), value))
    else if (name === 'zov:selectItems') items.push(...readItems(value))
    return VisitResult.ACCEPT
  })
  return items
}

const PROTOCOL_KEYS = new Set<string>(Object.values(constants))

/** Reads items from a list of records with a label and a value, or from one record that maps labels to values. */
function readItems(source: unknown): LabelValue[] {
  if (typeof source !== 'object' || source === null) return []
  const items: LabelValue[] = Array.isArray(source)
    ? source.map(item => createItem(item?.label, getObjectValue(item?.value)))
    : Object.entries(source)
        .filter(([label]) => !PROTOCOL_KEYS.has(label))
        .map(([label, value]) => createItem(label, getObjectValue(value)))
  return items.filter(({ label }) => getTextValue(label) !== '')
}

/** Returns the items that match a single value. */
export function findChosenItems(items: readonly LabelValue[], value: unknown): LabelValue[] {
  return findItems(items, [value])
}

/** Returns the items that match the value of a multiple select: a list or, in some models, a single value or none. */
export function findListedItems(items: readonly LabelValue[], value: unknown): LabelValue[] {
  return findItems(items, toValueList(value))
}

/**
 * Finds items by their values. Without an exact match, "1" matches 1, since page documents only contain texts. It also
 * matches true, since many models store Booleans as numbers. A number also matches texts such as "01" and "1.0".
 */
function findItems(items: readonly LabelValue[], values: readonly unknown[]): LabelValue[] {
  const known = new Set(getKeys(items))
  const same = new Set(values.map(keyOf))
  const others = [...same].filter(key => !known.has(key))
  const alike = new Set(others.map(textOf))
  // If there are both "1" and "01", only the former is 1.
  const texts = new Set(items.map(({ key }) => textOf(key)))
  const numbers = new Set(others.filter(key => typeof key === 'number' && !texts.has(textOf(key))))
  return items.filter(({ key }) => same.has(key) || alike.has(textOf(key)) || numbers.has(numberOf(key)!))
}

/** Returns the number that a text contains, if it is one as a whole. */
export function numberOf(text: unknown): number | undefined {
  const number = typeof text === 'string' && text.trim() ? Number(text) : Number.NaN
  return Number.isNaN(number) ? undefined : number
}

const BOOLEANS = new Map([
  ['true', '1'],
  ['false', '0'],
])

/** Returns the text by which keys are compared if none is the same. */
export function textOf(key: unknown): string {
  const text = getTextValue(key)
  return BOOLEANS.get(text) ?? text
}

export function toValueList(value: unknown): unknown[] {
  if (Array.isArray(value)) return value.map(getObjectValue)
  return value === null || value === undefined ? [] : [value]
}

export function getKeys(items: readonly LabelValue[]): unknown[] {
  return items.map(({ key }) => key)
}
