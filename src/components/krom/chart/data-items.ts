import type { ChartGroup, ChartSeries, ChartType, DataItemRecord, Id } from '#chart'
import { CORE_NAMESPACE, readDate, type ZovNode, type ZovTag } from '#page'
import { type AttributeGroups, getAttributeFromGroup, readAttributeGroups } from '../attribute-groups.ts'
import { isLeftOut, readFlags, readGiven, readNumbers, readTexts, toNumber } from '../attributes.ts'
import { findGroups, type Place } from './groups.ts'

interface Item extends Place {
  seriesName: string
  record: DataItemRecord
}

/**
 * Makes groups and series of the data items that the page has for the rows of a chart. The id of each is its place among
 * them.
 */
export function readSeries(
  chart: ZovNode,
  type: ChartType,
  dataItems: readonly ZovNode[],
  attributeGroups: AttributeGroups,
): { groups: ChartGroup[]; series: ChartSeries[] } {
  const timeAxisType = chart.getAttribute('timeAxisType')
  const items = dataItems.flatMap((node, id) =>
    isLeftOut(node) ? [] : readItem(node, id, type, timeAxisType, attributeGroups),
  )
  const { groups, indexes } = findGroups(items)
  const series = new Map<Id, ChartSeries & { data: unknown[] }>()
  for (const [at, { seriesId: id, seriesName: name, record }] of items.entries()) {
    let entry = series.get(id)
    if (!entry) {
      entry = { id, name, displayInLegend: isOfPoints(type) ? 'off' : 'on', data: [] }
      series.set(id, entry)
    }
    while (entry.data.length < indexes[at]!) entry.data.push(null)
    entry.data[indexes[at]!] = record
  }
  return { groups, series: [...series.values()] }
}

/** There, attribute groups tell the data items apart, not the series. */
function isOfPoints(type: ChartType): boolean {
  return type === 'scatter' || type === 'bubble'
}

function readItem(
  node: ZovNode,
  id: number,
  type: ChartType,
  timeAxisType: unknown,
  attributeGroups: AttributeGroups,
): Item {
  const { series, seriesId, groupId, group } = readGiven(node, 'series', 'seriesId', 'groupId', 'group')
  return {
    seriesId: seriesId ?? series ?? '_1',
    seriesName: series ?? '',
    groupId,
    group: timeAxisType === 'enabled' ? convertDate(group) : group,
    record: {
      id,
      ...readValues(node, timeAxisType === 'mixedFrequency'),
      ...readLooks(node, type, attributeGroups),
      ...readFlags(node, 'markerDisplayed'),
      tooltip: readTexts(node, 'shortDesc').shortDesc,
      action: findAction(node),
    },
  }
}

function readValues(node: ZovNode, hasOwnTime: boolean): DataItemRecord {
  const { value, ...values } = readNumbers(node, 'value', 'x', 'y', 'z', 'markerSize')
  if (hasOwnTime) values.x = toNumber(convertDate(node.getAttribute('x')))
  return { y: value, ...values }
}

/** Of several groups the last one decides, and over all of them what the data item itself says. */
function readLooks(node: ZovNode, type: ChartType, attributeGroups: AttributeGroups): DataItemRecord {
  const looks: DataItemRecord = {}
  for (const { attrGroup, item } of readAttributeGroups(attributeGroups, node)) {
    looks.color = getAttributeFromGroup('color', attrGroup, item.valueIndex) ?? looks.color
    looks.markerShape = getAttributeFromGroup('shape', attrGroup, item.valueIndex) ?? looks.markerShape
    if (isOfPoints(type)) looks.categories = [...(looks.categories ?? []), item.value]
  }
  return Object.assign(looks, readTexts(node, 'color', 'borderColor', 'markerShape'))
}

/** Milliseconds for a date of the model. Anything else stays as it is. */
export function convertDate(value: any): any {
  return readDate(value)?.getTime() ?? value
}

/** A data item that only has listeners acts too: its row stands for the action. */
export function findAction(node: ZovNode, rowKey: unknown = node.getStampKey()): string | undefined {
  return node.getTag().getAttribute('action') ?? (hasListeners(node.getTag()) ? String(rowKey) : undefined)
}

const LISTENERS = ['setPropertyListener', 'actionListener', 'showPopupBehavior', 'closePopupBehavior']
const listening = new WeakMap<ZovTag, boolean>()

function hasListeners(tag: ZovTag): boolean {
  const known = listening.get(tag)
  if (known !== undefined) return known
  const isListening =
    tag.getAttribute('actionListener') !== undefined ||
    LISTENERS.some(name => tag.findTags(CORE_NAMESPACE, name).length > 0)
  listening.set(tag, isListening)
  return isListening
}
