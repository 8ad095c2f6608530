import { constants } from '#el'
import { getTextValue, VisitContext, VisitResult, type ZovNode } from '#page'

/** One item of a select: what the user reads, and what the model gets. */
export interface LabelValue {
  label: unknown
  /** Null for an item that empties the value. */
  value: unknown
}

/** The items that the child tags of a select stand for, in document order. */
export function getSelectItemLabelValues(select: ZovNode): LabelValue[] {
  const items: LabelValue[] = []
  select.visitChildren(new VisitContext(), (_context, node) => {
    if (!node.isRendered()) return VisitResult.REJECT
    const name = node.getTag().getPrefixedName()
    const value = node.getAttribute('value') ?? null
    if (name === 'zov:selectItem') items.push({ label: node.getAttribute('label'), value })
    else if (name === 'zov:selectItems') items.push(...readItems(value))
    return VisitResult.ACCEPT
  })
  return items
}

const PROTOCOL_KEYS = new Set<string>(Object.values(constants))

/** A list of records with label and value, or one record from labels to values. */
function readItems(source: unknown): LabelValue[] {
  if (typeof source !== 'object' || source === null) return []
  const items: LabelValue[] = Array.isArray(source)
    ? source.map(item => ({ label: item?.label, value: item?.value ?? null }))
    : Object.entries(source)
        .filter(([label]) => !PROTOCOL_KEYS.has(label))
        .map(([label, value]) => ({ label, value }))
  return items.filter(({ label }) => getTextValue(label) !== '')
}

/** The items that a single value stands for. */
export function findChosenItems(items: readonly LabelValue[], value: unknown): LabelValue[] {
  return findItems(items, [value])
}

/** The items whose values are in the list that a select of many holds. The model may also hold none or a single value. */
export function findListedItems(items: readonly LabelValue[], value: unknown): LabelValue[] {
  return findItems(items, toValueList(value))
}

/** Where no item has the very value, "1" stands for 1: page documents have nothing but texts. */
function findItems(items: readonly LabelValue[], values: readonly unknown[]): LabelValue[] {
  const known = new Set(getValues(items))
  const same = new Set(values)
  const alike = new Set(values.filter(value => !known.has(value)).map(textOf))
  return items.filter(({ value }) => same.has(value) || alike.has(textOf(value)))
}

/** What texts are compared by. Records have none that would tell them apart. */
function textOf(value: unknown): unknown {
  return Object(value) === value ? value : getTextValue(value)
}

export function toValueList(value: unknown): unknown[] {
  if (Array.isArray(value)) return value
  return value === null || value === undefined ? [] : [value]
}

export function getValues(items: readonly LabelValue[]): unknown[] {
  return items.map(item => item.value)
}
