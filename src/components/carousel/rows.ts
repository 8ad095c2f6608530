import {
  arrange,
  CORE_NAMESPACE,
  elementOf,
  forEachRow,
  getRowKeys,
  markNodeForUpdate,
  modes,
  readLimit,
  removeZovDomNode,
  requireRows,
  stampRows,
  type ZovNode,
  ZovNodeStates,
} from '#page'
import { createItemWrapper } from './elements.ts'
import type { CarouselSettings } from './settings.ts'
import { assert } from './support/assert.ts'

const FACET = 'nodeStamp'
const { INITIAL, WAITING_ON_EL_EVALUATION, ABLE_TO_RENDER } = ZovNodeStates

/** Makes a node for each row; when rows are missing, fetches them all first. */
export function createItemNodes(node: ZovNode): boolean {
  const facet = node.getTag().getChildFacetTag(FACET)
  if (modes.dtmode) node.setAttributeResolvedValue('value', facet ? [{}, {}, {}] : null)
  else assert(facet, 'Illegal state detected -- nodeStamp facet missing from carousel')

  const rows = node.getAttribute('value')
  if (rows === undefined) node.setState(INITIAL)
  if (!facet || !rows) return true
  const [itemTag] = facet.getChildren(CORE_NAMESPACE, 'carouselItem')
  assert(itemTag, 'Illegal state detected -- carouselItem in nodeStamp facet missing from carousel')

  const areAllThere = requireRows(rows, Number.POSITIVE_INFINITY, 'carousel', () =>
    markNodeForUpdate(node, { value: true }),
  )
  if (areAllThere) {
    stampRows(node, rows, undefined, key => node.addChild(itemTag.buildZovNode(node, key)!, FACET))
  }
  node.setState(areAllThere ? ABLE_TO_RENDER : WAITING_ON_EL_EVALUATION)
  return true
}

/** The wrapped elements of the rows to show, in their order. An item that cannot be rendered is left out. */
export function renderItems(node: ZovNode, settings: CarouselSettings): HTMLElement[] {
  const items: HTMLElement[] = []
  forEachRow(node, getRowKeys(node).slice(0, readLimit(node)), key => {
    const [item] = node.renderSubNodes(FACET, key).get()
    if (item) items.push(createItemWrapper(item, key, settings))
  })
  return items
}

/** Brings the strip in step with the rows. An item that is still there keeps its elements. */
export function placeItems(node: ZovNode, settings: CarouselSettings, strip: HTMLElement): HTMLElement[] {
  const items: HTMLElement[] = []
  forEachRow(node, getRowKeys(node).slice(0, readLimit(node)), key => {
    const [child] = node.getChildren(FACET, key)
    const shown = child && elementOf(child)?.parentElement
    const [item] = shown ? [] : node.renderSubNodes(FACET, key).get()
    const wrapper = shown ?? (item && createItemWrapper(item, key, settings))
    if (!wrapper) return
    wrapper.setAttribute('data-zovRk', key)
    items.push(wrapper)
  })
  arrange(items, strip, { before: null, end: null }, item => {
    removeZovDomNode(item.firstElementChild!)
    item.remove()
  })
  strip.setAttribute('data-zovRowCount', String(items.length))
  return items
}
