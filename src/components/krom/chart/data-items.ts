import type { ChartGroup, ChartSeries, ChartType, DataItemRecord, Id } from '#chart'
import { readDate } from '#el'
import { isValueTrue, type ZovNode, type ZovTag } from '#page'
import {
  type AttributeGroupReference,
  type AttributeGroups,
  placeValues,
  readAttributeGroups,
  readLooks,
} from '../attribute-groups.ts'
import { isNoColor, readGiven, toDescription, toId, toName, toNumber } from '../attributes.ts'
import { findAction } from '../item-action.ts'
import { getItemId } from '../item-id.ts'
import { findGroups, type Place } from './groups.ts'

interface Item extends Place {
  seriesName: string
  record: DataItemRecord
}

/** Creates groups and series from the data items that a chart has for its rows. */
export function readSeries(
  chart: ZovNode,
  type: ChartType,
  dataItems: readonly ZovNode[],
  attributeGroups: AttributeGroups,
): { groups: ChartGroup[]; series: ChartSeries[] } {
  const timeAxisType = chart.getAttribute('timeAxisType')
  const references = dataItems.map(node => readAttributeGroups(attributeGroups, node))
  placeValues(chart, attributeGroups)
  const items = dataItems.map((node, at) => readItem(node, type, timeAxisType, references[at]!))
  const isMixed = timeAxisType === 'mixedFrequency'
  const isTimeAxis = isMixed || timeAxisType === 'enabled'
  const { groups, indexes } = findGroups(items, isTimeAxis)
  // On a time axis, each series may have its own dates. Its line stops at null, but continues across holes in the list.
  const hasGaps = !isTimeAxis || (!isMixed && chart.getAttribute('stack') === 'on')
  const series = new Map<Id, ChartSeries & { data: unknown[] }>()
  for (const [at, { seriesId: id, seriesName: name, record }] of items.entries()) {
    let entry = series.get(id)
    if (!entry) {
      entry = { id, name, displayInLegend: isOfPoints(type) ? 'off' : 'on', data: [] }
      series.set(id, entry)
    }
    while (hasGaps && entry.data.length < indexes[at]!) entry.data.push(null)
    entry.data[indexes[at]!] = record
  }
  return { groups, series: [...series.values()] }
}

/** Whether data items are distinguished by attribute groups, not by series. */
function isOfPoints(type: ChartType): boolean {
  return type === 'scatter' || type === 'bubble'
}

function readItem(
  node: ZovNode,
  type: ChartType,
  timeAxisType: unknown,
  references: readonly AttributeGroupReference[],
): Item {
  const record = readRecord(node, type, references)
  const isMixed = timeAxisType === 'mixedFrequency'
  const ownTime = isMixed ? toNumber(convertDate(node.getAttribute('x'))) : undefined
  if (isMixed) record.x = ownTime
  const { series, seriesId, groupId, group } = readGiven(node, 'series', 'seriesId', 'groupId', 'group')
  const groupName = timeAxisType === 'enabled' ? convertDate(group) : (toId(group) ?? ownTime)
  // Numbers take precedence, since the text "1200" could also be read as a year.
  const number = ownTime ?? toNumber(groupName)
  const time = number === undefined ? toNumber(convertDate(group)) : undefined
  return {
    seriesId: toId(seriesId ?? series) ?? '_1',
    seriesName: toName(series) ?? '',
    groupId: toId(groupId),
    group: groupName,
    rank: number ?? time,
    isDate: time !== undefined,
    record,
  }
}

function readRecord(
  node: ZovNode,
  type: ChartType,
  references: readonly AttributeGroupReference[],
): DataItemRecord {
  const record: DataItemRecord = { id: getItemId(node) }
  const { color, shape } = readLooks(references)
  if (color) record.color = color
  if (shape) record.markerShape = shape
  if (isOfPoints(type) && references.length) record.categories = references.map(({ item }) => item.value)
  // The attributes of the data item itself override the looks from its groups.
  for (const { attribute, key, convert } of findValues(node.getTag())) {
    const value = convert(node.getAttribute(attribute))
    if (value !== undefined) record[key] = value
  }
  const action = findAction(node)
  if (action) record.action = action
  return record
}

interface ItemValue {
  attribute: string
  key: keyof DataItemRecord
  convert(value: any): any
}

const toText = (value: unknown) => value || undefined
const toColor = (value: unknown) => (isNoColor(value) ? undefined : toText(value))
const toFlag = (value: unknown) => (value == null ? undefined : isValueTrue(value))

/** Maps the attributes of data items to fields of the record. `y` is another name for `value`, and wins over it. */
const VALUES: readonly ItemValue[] = [
  { attribute: 'value', key: 'y', convert: toNumber },
  { attribute: 'x', key: 'x', convert: toNumber },
  { attribute: 'y', key: 'y', convert: toNumber },
  { attribute: 'z', key: 'z', convert: toNumber },
  { attribute: 'color', key: 'color', convert: toColor },
  { attribute: 'borderColor', key: 'borderColor', convert: toColor },
  { attribute: 'markerShape', key: 'markerShape', convert: toText },
  { attribute: 'markerSize', key: 'markerSize', convert: toNumber },
  { attribute: 'markerDisplayed', key: 'markerDisplayed', convert: toFlag },
  { attribute: 'shortDesc', key: 'tooltip', convert: toDescription },
]
const valuesOfTags = new WeakMap<ZovTag, readonly ItemValue[]>()

/** Returns the attributes that a tag has. Thousands of data items share one tag, which has only a few of them. */
function findValues(tag: ZovTag): readonly ItemValue[] {
  const known = valuesOfTags.get(tag)
  if (known) return known
  const values = VALUES.filter(({ attribute }) => tag.getAttribute(attribute) !== undefined)
  valuesOfTags.set(tag, values)
  return values
}

/** Converts a date from the model to milliseconds. Returns anything else as it is. */
export function convertDate(value: any): any {
  return readDate(value)?.getTime() ?? value
}
