/* Finds what a page document specifies for an event: its listeners, and the popups that it opens or closes. */

import { Deferred, type Promised } from '#base'
import { isBackOutcome } from '#controller'
import { getLocalValue, isDate, isException, nameRows, parse } from '#el'
import type { ZovTag } from '../document/zov-tag.ts'
import { getElValue, invokeEl, setElValue } from '../model/expressions.ts'
import { findDependents, findInnerTerms } from '../node/dependents.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { markNodeForUpdate } from '../update/update-nodes.ts'
import type { PageEvent } from './page-events.ts'
import { popups } from './popups.ts'

/** What a component reports about a user action. */
export interface Raised {
  node: ZovNode
  type: string
  attribute?: string | null
  newValue?: unknown
  event?: PageEvent | null
}

const LISTENERS = ['zov:setPropertyListener', 'zov:actionListener']
const SHOW_POPUP = 'zov:showPopupBehavior'
const BEHAVIORS = [SHOW_POPUP, 'zov:closePopupBehavior']

/** The types of events that only report what the user has done. */
const REPORTS = ['valueChange', 'selection', 'move']

/**
 * Whether an event depends on the values that the page shows. It does not if the user goes back or only closes a popup,
 * and so gives up what they have entered there.
 */
export function usesValues(node: ZovNode, type: string): boolean {
  const action = node.getTag().getAttribute('action')
  if (REPORTS.includes(type) || isBackOutcome(action)) return false
  const isHeard = node.getTag().getAttribute(`${type}Listener`) !== undefined
  return isHeard || action !== undefined || findTags(node, type, [...LISTENERS, SHOW_POPUP]).length > 0
}

/** Returns the child tags with one of these names that are for events of this type. */
function findTags(node: ZovNode, type: string, names: readonly string[]): ZovTag[] {
  return node
    .getTag()
    .getChildren()
    .filter(tag => names.includes(tag.getPrefixedName()) && (tag.getAttribute('type') ?? 'action') === type)
}

/** A value to set, or a method to call, when an event occurs. */
export interface Listener {
  setsValue: boolean
  tell(): unknown
}

export function findListeners({ node, type, event }: Raised, set: (tag: ZovTag) => Promised): Listener[] {
  const call = (method: string | undefined): Listener => ({
    setsValue: false,
    tell: () => invokeListener(method, event),
  })
  const listeners = findTags(node, type, LISTENERS).map(tag =>
    tag.getName() === 'actionListener'
      ? call(tag.getAttribute('binding'))
      : { setsValue: true, tell: () => showWhenSet(tag, set(tag)) },
  )
  if (event) listeners.push(call(node.getTag().getAttribute(`${type}Listener`)))
  return listeners
}

/**
 * Makes fields show the value that a listener sets. If a validator has refused what the user entered there, the model may
 * have had this value all along, so that it reports no change.
 */
function showWhenSet(tag: ZovTag, written: Promised): Promised {
  const term = getContextFree(tag, 'to').slice(2, -1)
  return written.done((_request, answer) => {
    if (!isRefused(answer)) replaceRefused(term)
  })
}

/** Makes fields that read a term show the model's value instead of an entry that a validator has refused. */
export function replaceRefused(term: string): void {
  for (const changed of [term, ...findInnerTerms(term)]) {
    for (const [node, names] of findDependents(changed)) {
      if (!names.some(name => node.isRefused(name))) continue
      node.__forgetRefused()
      markNodeForUpdate(node, { value: true })
    }
  }
}

/** Returns the functions that open and close popups for the event. */
export function findBehaviors({ node, type }: Raised): (() => unknown)[] {
  return findTags(node, type, BEHAVIORS).map(tag =>
    tag.getName() === 'showPopupBehavior'
      ? () => popups?.processShowPopupBehavior(node, tag)
      : () => popups?.processClosePopupBehavior(node, tag),
  )
}

export function setProperty(tag: ZovTag): Promised {
  // Resolved now, as the row's variables are no longer defined once the value has been read.
  const name = getContextFree(tag, 'to')
  const written = new Deferred()
  getElValue(tag.getAttribute('from') ?? '').done((_request, [read]) => {
    if (!read || read['.exception']) written.reject()
    else
      setElValue({ name, value: read.value })
        .done((_request, answer) => (isRefused(answer) ? written.reject() : written.resolve()))
        .fail(() => written.reject())
  })
  return written
}

/** Finds the path to a row of a plain list, which is a position. */
const POSITION = /\[\d+\]/

/** Finds the key of a row of a collection, which only the page knows. */
const ROW_KEY = /\.providers\[.+\]\.rowKey\b/i

/** Whether an expression reads a row that has no path, as its list is the result of a method or of a condition. */
function readsOwnRow(tag: ZovTag, contextFree: string): boolean {
  const roots = parse(contextFree)
    .dependentObjects()
    .map(path => path.split('.', 1)[0])
    // A path may begin with a bean that has the same name as the variable of the row.
    .filter(root => nameRows(`#{${root}}`) === `#{${root}}`)
  for (let outer = tag.getParent(); outer; outer = outer.getParent()) {
    if (roots.includes(outer.getAttribute('var'))) return true
  }
  return false
}

/**
 * Returns a function that sets values while a batch is open. The Java layer reads them by itself, as they may follow from
 * those that the batch sets before. Only a row of a plain list may have moved by then: unless the batch changes such rows,
 * their texts, numbers and dates are sent as the user sees them. Rows without a path are only known to the page.
 */
export function createBatchedSetter(): (tag: ZovTag) => Promised {
  let changesRows = false
  return tag => {
    const [from, to] = [getContextFree(tag, 'from'), getContextFree(tag, 'to')]
    const isSent = ROW_KEY.test(from) || (!changesRows && POSITION.test(from))
    const seen = isSent ? getLocalValue(tag.getAttribute('from') ?? '') : undefined
    changesRows ||= POSITION.test(to)
    const isSimple = seen !== undefined && (Object(seen) !== seen || isDate(seen))
    if (isSimple || readsOwnRow(tag, from)) return setProperty(tag)
    return setElValue({ name: to, value: from, '.valueref': true })
  }
}

function getContextFree(tag: ZovTag, attribute: 'from' | 'to'): string {
  return parse(tag.getAttribute(attribute) ?? '').toContextFreeExpression()
}

function invokeListener(method: string | undefined, event: PageEvent | null | undefined): Promised {
  return event ? invokeEl(method, [event], 'void', [event['.type']]) : invokeEl(method, [])
}

/** Whether the response to a request, or one of those to a batch, is an exception or contains one for a value. */
export function isRefused(answer: unknown): boolean {
  return [answer].flat(2).some(isException)
}
