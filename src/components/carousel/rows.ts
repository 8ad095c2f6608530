import {
  arrange,
  CORE_NAMESPACE,
  createRows,
  elementOf,
  forEachRow,
  getRowKeys,
  modes,
  readLimit,
  removeZovDomNode,
  stampRows,
  type ZovNode,
  type ZovTag,
} from '#page'
import { createEmptyText, createItemWrapper } from './elements.ts'
import type { CarouselSettings } from './settings.ts'
import { assert } from './support/assert.ts'

const FACET = 'nodeStamp'

/** Creates a node for each row. Missing rows are fetched first, as far as possible. */
export function createItemNodes(node: ZovNode): boolean {
  const itemTag = findItemTag(node)
  const createItem = (key: unknown) => {
    if (itemTag) node.addChild(itemTag.buildZovNode(node, key)!, FACET)
  }
  createRows(node, Number.POSITIVE_INFINITY, rows => stampRows(node, rows, undefined, createItem))
  return true
}

/** Returns the tag that is repeated for each row. It may only be missing in a preview. */
function findItemTag(node: ZovNode): ZovTag | undefined {
  const facet = node.getTag().getChildFacetTag(FACET)
  if (!facet && modes.dtmode) return undefined
  assert(facet, 'Illegal state detected -- nodeStamp facet missing from carousel')
  const [itemTag] = facet.getChildren(CORE_NAMESPACE, 'carouselItem')
  assert(itemTag, 'Illegal state detected -- carouselItem in nodeStamp facet missing from carousel')
  return itemTag
}

/**
 * Makes the strip match the rows, and returns its items. Existing items keep their elements. Those that cannot be
 * rendered are left out.
 */
export function placeItems(node: ZovNode, settings: CarouselSettings, strip: HTMLElement): HTMLElement[] {
  const items: HTMLElement[] = []
  forEachRow(node, getRowKeys(node).slice(0, readLimit(node)), key => {
    const item = findItem(node, key, strip) ?? renderItem(node, key, settings)
    if (!item) return
    item.setAttribute('data-zovRk', key)
    items.push(item)
  })
  const content = items.length > 0 ? items : [createEmptyText()]
  arrange(content, strip, { before: null, end: null }, gone => {
    const root = gone.firstElementChild
    if (root) removeZovDomNode(root)
    gone.remove()
  })
  strip.setAttribute('data-zovRowCount', String(items.length))
  if (items.length > 0) strip.setAttribute('data-zovStartRow', '0')
  else strip.removeAttribute('data-zovStartRow')
  return items
}

/** Returns the existing element of a row's item in the strip, including its wrapper. */
function findItem(node: ZovNode, key: string, strip: HTMLElement): HTMLElement | undefined {
  const [child] = node.getChildren(FACET, key)
  const wrapper = child?.isRendered() ? elementOf(child)?.parentElement : undefined
  return wrapper?.parentElement === strip ? wrapper : undefined
}

function renderItem(node: ZovNode, key: string, settings: CarouselSettings): HTMLElement | undefined {
  const [item] = node.renderChildren(FACET, key)
  return item && createItemWrapper(item, settings)
}
