import { ViewHistory } from '#controller'
import { Framework, level, parse } from '#el'
import { CORE_NAMESPACE } from '../document/vocabulary.ts'
import type { ZovTag } from '../document/zov-tag.ts'
import { nodeOf } from '../node/elements.ts'
import { withinRow } from '../node/row-context.ts'
import { registerRenderers } from '../node/type-handler.ts'
import { isValueTrue } from '../node/value-tests.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { createBlock } from '../utilities/elements.ts'
import { readValue } from './reading.ts'

const GROUP = '.zov-validationGroup'

registerRenderers('zov', {
  /** Controls that are validated together before a command acts. */
  validationGroup: node => createBlock('', ...node.renderSubNodes()),
})

/** Returns the tags by which a command names the groups that must be valid before it acts. */
export function findBehaviors(command: ZovNode): ZovTag[] {
  return command.getTag().getChildren(CORE_NAMESPACE, 'validationBehavior')
}

/** Whether a command is validated before it acts. That also finds out whether it still may. */
export function isValidated(command: ZovNode): boolean {
  return findBehaviors(command).length > 0
}

/**
 * Returns the groups that a command names. A command in a popup only finds the groups of that popup. With `warns`, the
 * console names those that the page document lacks.
 */
export async function findNamedGroups(command: ZovNode, warns: boolean): Promise<Element[]> {
  const behaviors = findBehaviors(command)
  const disabled = await Promise.all(behaviors.map(behavior => isDisabled(command, behavior)))
  const names = new Set(behaviors.filter((_, at) => !disabled[at]).map(tag => tag.getAttribute('group')))
  return [...names].flatMap(name => {
    const groups = findNearest(command, name)
    if (warns && groups.length === 0 && !isInDocument(command.getTag(), name)) {
      Framework.logp(level.WARNING, 'zov', 'validate', `No validationGroup of the page has the id "${name}".`)
    }
    return groups
  })
}

/** Returns the groups with this id in the command's own row, or else the nearest ones around it, in all rows. */
function findNearest(command: ZovNode, id: string | undefined): Element[] {
  const groups = Array.from(document.querySelectorAll(GROUP))
  const named = groups.filter(group => nodeOf(group)?.getAttribute('id') === id)
  for (let near: ZovNode | null = command; near; near = near.getParent()) {
    if (near.getTag().getPrefixedName() === 'zov:popup') break
    const found = named.filter(group => isBeside(near!, nodeOf(group)!))
    if (found.length > 0) return found
  }
  return []
}

/** Whether a node or one around it has the same parent as the first node, and belongs to the same row there. */
function isBeside(first: ZovNode, node: ZovNode | null): boolean {
  if (!node) return false
  const isSibling = node.getParent() === first.getParent() && node.getStampKey() === first.getStampKey()
  return isSibling || isBeside(first, node.getParent())
}

/** Whether the page document has a group with this id, even if it is not on screen. */
function isInDocument(command: ZovTag, id: string | undefined): boolean {
  let root = command
  for (let tag: ZovTag | null = command; tag; tag = tag.getParent()) root = tag
  return root.findTags(CORE_NAMESPACE, 'validationGroup').some(tag => tag.getAttribute('id') === id)
}

async function isDisabled(command: ZovNode, behavior: ZovTag): Promise<boolean> {
  const text = behavior.getAttribute('disabled')
  if (!text || !behavior.isAttributeElBound('disabled')) return isValueTrue(text)
  const expression = withinRow(command, () => parse(text).toContextFreeExpression())
  return expression ? isValueTrue(await readValue(expression, false)) : false
}

/** The ids of the groups that have been validated, by view. Their empty controls are reported from then on. */
const judged = new Map<string | undefined, Set<string>>()

export function markJudged(group: ZovNode): void {
  const view = ViewHistory.peek()?.viewId
  const groups = judged.get(view)
  if (groups) groups.add(group.getId())
  else judged.set(view, new Set([group.getId()]))
}

export function isJudged(group: ZovNode): boolean {
  return judged.get(ViewHistory.peek()?.viewId)?.has(group.getId()) ?? false
}
