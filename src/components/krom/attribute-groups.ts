import type { ZovNode } from '#page'
import { KroLooks } from '#toolkit'
import { toId } from './attributes.ts'

/** The marker shapes and colours that the values of an attribute group get, in this order. */
export const defaultShapes = ['circle', 'square', 'plus', 'diamond', 'triangleUp', 'triangleDown', 'human']
export const defaultColors = [
  '#003366',
  '#CC3300',
  '#666699',
  '#006666',
  '#FF9900',
  '#993366',
  '#99CC33',
  '#624390',
  '#669933',
  '#FFCC33',
  '#006699',
  '#EBEA79',
]

/** Gives each distinct value in the data its own look, for example each region its own colour. */
export interface AttributeGroup {
  /** The looks that the group defines: "color", "shape" or both. */
  type: string
  /** In the order in which they first appear in the data. */
  items: Map<unknown, AttributeGroupItem>
}

interface AttributeGroupItem {
  value: any
  label: any
  /** The index of the value's look. */
  valueIndex: number
}

/** The attribute groups of one chart or map, by id. */
export type AttributeGroups = Map<string, AttributeGroup>

/** The value of a data item in one of its groups. */
export interface AttributeGroupReference {
  attrGroup: AttributeGroup
  item: AttributeGroupItem
}

/** Adds a data item to the groups that its child tags name. Returns its value in each group. */
export function readAttributeGroups(groups: AttributeGroups, dataItem: ZovNode): AttributeGroupReference[] {
  return dataItem.getChildren().flatMap((node, index) => {
    // Skip values that have not arrived yet.
    if (!node.isRendered()) return []
    const id = String(node.getAttribute('id'))
    // Groups without an id are the same if their tags have the same position.
    const attrGroup = findOrMake(groups, id.startsWith('_auto') ? `__${index}` : id, () => ({
      type: String(node.getAttribute('type') ?? ''),
      items: new Map(),
    }))
    const value = toId(node.getAttribute('value'))
    const label = node.getAttribute('label')
    return [{ attrGroup, item: findOrMake(attrGroup.items, value, () => ({ value, label, valueIndex: -1 })) }]
  })
}

/** For each chart or map, the values of each group in the order of their looks. */
const placedValues = new WeakMap<ZovNode, Map<string, string[]>>()

/**
 * Assigns a look to each value, after all data items have been read. A value keeps its look even while it is missing
 * from the data. Another value gets that look only when all looks are taken.
 */
export function placeValues(drawing: ZovNode, groups: AttributeGroups): void {
  const ofDrawing = findOrMake(placedValues, drawing, () => new Map<string, string[]>())
  for (const [id, { type, items }] of groups) {
    const places = findOrMake(ofDrawing, id, () => [])
    const lookCount = (type.includes('shape') ? defaultShapes : findColors()).length
    KroLooks.assign(places, Array.from(items.keys(), String), lookCount)
    const indexes = new Map(places.map((value, index) => [value, index]))
    for (const item of items.values()) item.valueIndex = indexes.get(String(item.value))!
  }
}

/** Returns the looks that a data item gets from its groups. If several groups define a look, the last one wins. */
export function readLooks(references: readonly AttributeGroupReference[]): {
  color?: string
  shape?: string
} {
  const looks: { color?: string; shape?: string } = {}
  for (const { attrGroup, item } of references) {
    looks.color = getAttributeFromGroup('color', attrGroup, item.valueIndex) ?? looks.color
    looks.shape = getAttributeFromGroup('shape', attrGroup, item.valueIndex) ?? looks.shape
  }
  return looks
}

function findOrMake<Key, Value>(
  map: { get(key: Key): Value | undefined; set(key: Key, value: Value): unknown },
  key: Key,
  make: () => Value,
): Value {
  const known = map.get(key)
  if (known) return known
  const made = make()
  map.set(key, made)
  return made
}

/** Returns undefined if the group does not define the look, or if it has more values than there are shapes. */
export function getAttributeFromGroup(
  look: 'color' | 'shape',
  { type }: AttributeGroup,
  valueIndex: number,
): string | undefined {
  if (!type.includes(look)) return undefined
  return look === 'color' ? KroLooks.colorAt(findColors(), valueIndex) : defaultShapes[valueIndex]
}

/** Groups use the same colours as series, which a page can define for all its charts. */
function findColors(): readonly string[] {
  const { CustomChartStyle } = globalThis as { CustomChartStyle?: { styleDefaults?: { colors?: string[] } } }
  return CustomChartStyle?.styleDefaults?.colors ?? defaultColors
}
