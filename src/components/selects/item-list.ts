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

/**
 * The items that a single value stands for. Where none has this very value, "1" also stands for 1: page documents
 * hold texts where the model has numbers.
 */
export function findChosenItems(items: readonly LabelValue[], value: unknown): LabelValue[] {
  const same = items.filter(item => item.value === value)
  // biome-ignore lint/suspicious/noDoubleEquals: see above
  return same.length > 0 ? same : items.filter(item => item.value == value)
}

/** The items whose values are in the list that a select of many holds. The model may also hold none or a single value. */
export function findListedItems(items: readonly LabelValue[], value: unknown): LabelValue[] {
  const values = new Set(toValueList(value))
  return items.filter(item => values.has(item.value))
}

export function toValueList(value: unknown): unknown[] {
  if (Array.isArray(value)) return value
  return value === null || value === undefined ? [] : [value]
}

export function getValues(items: readonly LabelValue[]): unknown[] {
  return items.map(item => item.value)
}
