import type { ZovNode } from '#page'
import { KroLooks } from '#toolkit'

/** The shapes of markers and the colours that the values of an attribute group get, in this order. */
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

/** Gives each distinct value of the data a look of its own: each region its colour, say. */
export interface AttributeGroup {
  /** The looks that the group decides over: "color", "shape" or both. */
  type: string
  /** In the order in which the data first have them. */
  items: Map<unknown, AttributeGroupItem>
}

interface AttributeGroupItem {
  value: any
  label: any
  /** Its place among the looks. */
  valueIndex: number
}

/** The attribute groups of one chart or map, by id. */
export type AttributeGroups = Map<string, AttributeGroup>

/** What a data item has in one of its groups. */
export interface AttributeGroupReference {
  attrGroup: AttributeGroup
  item: AttributeGroupItem
}

/** Enters what a data item has in the groups that its child tags name. */
export function readAttributeGroups(groups: AttributeGroups, dataItem: ZovNode): AttributeGroupReference[] {
  return dataItem.getChildren().flatMap((node, index) => {
    // What is still on its way is no value.
    if (!node.isRendered()) return []
    const id = String(node.getAttribute('id'))
    // Groups without an id are the same where they stand at the same place.
    const attrGroup = findOrMake(groups, id.startsWith('_auto') ? `__${index}` : id, () => ({
      type: String(node.getAttribute('type') ?? ''),
      items: new Map(),
    }))
    const value = node.getAttribute('value')
    const label = node.getAttribute('label')
    return [{ attrGroup, item: findOrMake(attrGroup.items, value, () => ({ value, label, valueIndex: -1 })) }]
  })
}

/** The values of each group by their places among the looks, for each chart or map. */
const placedValues = new WeakMap<ZovNode, Map<string, string[]>>()

/**
 * Finds all values their places among the looks, when all data items have been read. Each keeps it as long as the drawing
 * is there: what meant North never means South.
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

/** The looks that a data item has from its groups. Of several the last one decides. */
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

/** Absent where the group does not decide over the look, and where it has more values than there are shapes. */
export function getAttributeFromGroup(
  look: 'color' | 'shape',
  { type }: AttributeGroup,
  valueIndex: number,
): string | undefined {
  if (!type.includes(look)) return undefined
  return look === 'color' ? KroLooks.colorAt(findColors(), valueIndex) : defaultShapes[valueIndex]
}

/** Series have the colours that a page gives to all its charts, and so do groups. */
function findColors(): readonly string[] {
  const { CustomChartStyle } = globalThis as { CustomChartStyle?: { styleDefaults?: { colors?: string[] } } }
  return CustomChartStyle?.styleDefaults?.colors ?? defaultColors
}
