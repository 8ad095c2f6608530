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

/** Makes a node for each row; when rows are missing, fetches them all first, as far as they can be had. */
export function createItemNodes(node: ZovNode): boolean {
  const itemTag = findItemTag(node)
  const createItem = (key: unknown) => {
    if (itemTag) node.addChild(itemTag.buildZovNode(node, key)!, FACET)
  }
  createRows(node, Number.POSITIVE_INFINITY, rows => stampRows(node, rows, undefined, createItem))
  return true
}

/** What is repeated for each row. Only a preview does without it. */
function findItemTag(node: ZovNode): ZovTag | undefined {
  const facet = node.getTag().getChildFacetTag(FACET)
  if (!facet && modes.dtmode) return undefined
  assert(facet, 'Illegal state detected -- nodeStamp facet missing from carousel')
  const [itemTag] = facet.getChildren(CORE_NAMESPACE, 'carouselItem')
  assert(itemTag, 'Illegal state detected -- carouselItem in nodeStamp facet missing from carousel')
  return itemTag
}

/**
 * Brings the strip in step with the rows, and answers its items. An item that is still there keeps its elements; one that
 * cannot be rendered is left out.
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

/** The wrapped element that the item of a row has in the strip. */
function findItem(node: ZovNode, key: string, strip: HTMLElement): HTMLElement | undefined {
  const [child] = node.getChildren(FACET, key)
  const wrapper = child?.isRendered() ? elementOf(child)?.parentElement : undefined
  return wrapper?.parentElement === strip ? wrapper : undefined
}

function renderItem(node: ZovNode, key: string, settings: CarouselSettings): HTMLElement | undefined {
  const [item] = node.renderChildren(FACET, key)
  return item && createItemWrapper(item, settings)
}
