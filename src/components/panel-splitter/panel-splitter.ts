import {
  CORE_NAMESPACE,
  createBlock,
  elementOf,
  getClientState,
  getScrollPosition,
  getTextValue,
  hasOnlyChanged,
  readLatest,
  restoreScrollPosition,
  setClientState,
  type TypeHandler,
  type ZovAttributeChange,
  type ZovNode,
  ZovNodeChangeResult,
  ZovNodeStates,
  type ZovTag,
} from '#page'
import { changeItem, readAnimation } from './item-change.ts'
import { addNavigator, discloseNavigator, findPart, getOrientation } from './navigator.ts'

/** Shows one of several items, with a navigator to select it. */
export const panelSplitter: TypeHandler = {
  createChildrenNodes(node) {
    const isAwaited = node.getTag().isAttributeElBound('selectedItem')
    if (isAwaited && node.getAttribute('selectedItem') === undefined) {
      node.setState(ZovNodeStates.INITIAL)
      return true
    }
    addSelectedItem(node)
    node.createStampedChildren(null, ['navigator'])
    return true
  },

  updateChildren(node, changes) {
    if (isOtherItem(node, changes)) {
      const [item] = node.getChildren()
      if (item) node.removeChild(item)
      addSelectedItem(node)
    }
    return isItemChange(changes) ? ZovNodeChangeResult.REFRESH : ZovNodeChangeResult.RERENDER
  },

  isLeaving(node, child) {
    // The navigator stays, whichever item is selected.
    if (!node.getChildren().includes(child)) return false
    const selected = readLatest(node, 'selectedItem')
    return selected !== undefined && findItem(node, selected) !== child.getTag()
  },

  create(node) {
    const content = createBlock(
      'zov-panelSplitter_contentContainer zov-scrollable zov-noNavigation',
      ...node.renderSubNodes(),
    )
    content.role = 'contentinfo'
    const root = createBlock('', createBlock('zov-panelSplitter_inner', content))
    root.title = getTextValue(node.getAttribute('shortDesc'))
    root.dataset['orientation'] = getOrientation()
    const navigator = node.renderSubNodes('navigator').get()
    if (navigator.length > 0) {
      content.classList.remove('zov-noNavigation')
      addNavigator(root, node, navigator)
    }
    return root
  },

  postDisplay(root, node) {
    const state = getClientState(node.getId()) ?? {}
    for (const [key, part] of SCROLLED) {
      const element = findPart(root, part)
      if (element && state[key]) restoreScrollPosition(element, state[key])
    }
  },

  refresh(node, changes) {
    const root = elementOf(node)!
    if (!isItemChange(changes)) {
      storePositions(root, node)
      return false
    }
    const [item] = node.getChildren()
    // If the model hides the selected item, nothing may be shown instead of it.
    if (!item || item.getState() === ZovNodeStates.UNRENDERED) return false
    const next = item.isRendered() && isOtherItem(node, changes) && item.renderNode()
    if (next) {
      discloseNavigator(root, false)
      changeItem(root, findPart(root, 'contentContainer')!, next, readAnimation(node, item))
    }
    return true
  },

  preDestroy([root], node) {
    storePositions(root!, node)
  },
}

/** The scrollable parts, by their keys in the client state. */
const SCROLLED = [
  ['navLandscape', 'navLandscape'],
  ['navPortrait', 'navPortrait'],
  ['content', 'contentContainer'],
] as const

function storePositions(root: HTMLElement, node: ZovNode): void {
  const positions = SCROLLED.map(([key, part]) => {
    const element = findPart(root, part)
    return [key, element && getScrollPosition(element)]
  })
  setClientState(node.getId(), Object.fromEntries(positions))
}

/** Adds the node of the selected item. The other items have none. */
function addSelectedItem(node: ZovNode): void {
  const child = findItem(node, node.getAttribute('selectedItem'))?.buildZovNode(node)
  if (child) node.addChild(child)
}

function findItem(node: ZovNode, selected: unknown): ZovTag | undefined {
  const items = node.getTag().getChildren(CORE_NAMESPACE, 'panelItem')
  const id = getTextValue(selected)
  return items.find(tag => tag.getAttribute('id') === id) ?? items[0]
}

/** Whether only the selected item has changed, so that the new one can be animated. */
function isItemChange(changes: ZovAttributeChange): boolean {
  return hasOnlyChanged(changes, 'selectedItem')
}

function isOtherItem(node: ZovNode, changes: ZovAttributeChange): boolean {
  const [before, now] = [changes.getOldValue('selectedItem'), node.getAttribute('selectedItem')]
  return changes.hasChanged('selectedItem') && getTextValue(before) !== getTextValue(now)
}
