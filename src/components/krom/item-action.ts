import { CORE_NAMESPACE, type ZovNode, type ZovTag } from '#page'

/**
 * Returns the action of a data item. An item that only has listeners reacts to taps, too: its row key replaces the
 * action.
 */
export function findAction(node: ZovNode, rowKey: unknown = node.getStampKey()): string | undefined {
  return node.getTag().getAttribute('action') ?? (hasListeners(node.getTag()) ? String(rowKey) : undefined)
}

const LISTENERS = ['setPropertyListener', 'actionListener', 'showPopupBehavior', 'closePopupBehavior']
const isForAction = (listener: ZovTag) => (listener.getAttribute('type') ?? 'action') === 'action'
const listening = new WeakMap<ZovTag, boolean>()

function hasListeners(tag: ZovTag): boolean {
  const known = listening.get(tag)
  if (known !== undefined) return known
  const isListening =
    tag.getAttribute('actionListener') !== undefined ||
    LISTENERS.some(name => tag.findTags(CORE_NAMESPACE, name).some(isForAction))
  listening.set(tag, isListening)
  return isListening
}
