import type { NameValuePair } from '#el'
import { isNodeRendered, nodeOf } from '../node/elements.ts'
import { isValueTrue } from '../node/value-tests.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { userText } from '../platform/user-text.ts'
import { getTextValue } from '../utilities/values.ts'
import { readValue } from './reading.ts'

/** What is wrong in one group. */
interface GroupFailures {
  /** The Java layer's messages about refused values: a list for each expression, of messages with their severities. */
  invalid: NameValuePair<string>[][]
  /** The messages about required controls that are empty. */
  required: string[]
}

/** The failures by group id. Groups without failures are left out. */
export type ValidationData = Record<string, GroupFailures>

/** The values that the Java layer has refused, by the expressions that they were written to. */
export const INVALID_LIST = '#{validationScope.invalidList}'

/** The expressions whose values it has accepted, and those whose values it has returned but never validated. */
export const VALID_LIST = '#{validationScope.validList}'
export const UNSET_LIST = '#{validationScope.unsetList}'

/**
 * Returns the visible controls of a group. There are none if the group, or a component around it, is not visible. An open
 * popup is visible even if the one that contains it has been closed.
 */
export function findControls(group: Element): ZovNode[] {
  for (let around = nodeOf(group) ?? null; around; around = around.getParent()) {
    if (!isNodeRendered(around)) return []
    if (around.getTag().getPrefixedName() === 'zov:popup') break
  }
  const walker = document.createTreeWalker(group, NodeFilter.SHOW_ELEMENT, element => {
    if (!(element as Element).classList.contains('zov-node')) return NodeFilter.FILTER_SKIP
    const node = nodeOf(element as Element)
    return node && isNodeRendered(node) ? NodeFilter.FILTER_ACCEPT : NodeFilter.FILTER_REJECT
  })
  const controls: ZovNode[] = []
  while (walker.nextNode()) {
    const node = nodeOf(walker.currentNode as Element)!
    if (node.getAttribute('__attrToValidate')) controls.push(node)
  }
  return controls
}

/** Returns the expression that a control's changes are written to. The Java layer's lists identify its value by it. */
export function expressionOf(control: ZovNode): string | undefined {
  return control.getModifyableEl(control.getAttribute('__attrToValidate'))
}

/**
 * Validates groups by their empty required controls, where these count, and by the values that the Java layer has
 * refused. A control whose value is still to be sent is not empty.
 */
export async function findFailures(
  groups: readonly Element[],
  countsRequired: (group: ZovNode) => boolean,
  unsent: readonly ZovNode[] = [],
): Promise<{ data: ValidationData; hasError: boolean; failing: ReadonlySet<ZovNode> }> {
  const refused = await readValue<Record<string, NameValuePair<string>[]>>(INVALID_LIST, {})
  const failing = new Set<ZovNode>()
  const failures = groups.map(group => {
    const node = nodeOf(group)!
    const controls = findControls(group)
    const watched = new Set(controls.map(expressionOf))
    const missing = countsRequired(node)
      ? controls.filter(control => isMissing(control) && !unsent.includes(control))
      : []
    const invalid = controls.filter(control => Object.hasOwn(refused, expressionOf(control) ?? ''))
    for (const control of [...missing, ...invalid]) failing.add(control)
    return {
      id: node.getId(),
      required: missing.map(describeMissing),
      invalid: Object.entries(refused).flatMap(([text, entries]) => (watched.has(text) ? [entries] : [])),
    }
  })
  const data: ValidationData = Object.create(null)
  // Groups with empty controls come first.
  for (const { id, ...found } of failures) if (found.required.length > 0) data[id] = found
  for (const { id, ...found } of failures) if (found.invalid.length > 0) data[id] = found
  const hasError = failures.some(
    ({ required, invalid }) =>
      required.length > 0 || invalid.flat().some(({ name }) => name === 'ERROR' || name === 'FATAL'),
  )
  return { data, hasError, failing }
}

function isMissing(control: ZovNode): boolean {
  if (!isValueTrue(control.getAttribute('required'))) return false
  const value = control.getAttribute(control.getAttribute('__attrToValidate'))
  return Array.isArray(value) ? value.length === 0 : getTextValue(value) === ''
}

const CHOICES = ['zov:selectOneChoice', 'zov:selectManyChoice']

function describeMissing(control: ZovNode): string {
  const isChoice = CHOICES.includes(control.getTag().getPrefixedName())
  const text = userText(isChoice ? 'MSG_MAKE_A_SELECTION' : 'MSG_ENTER_A_VALUE')
  return `${getTextValue(control.getAttribute('label'))}: ${text}`
}
