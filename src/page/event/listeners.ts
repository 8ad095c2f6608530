/*
 * What a page document has happen for an event: its listeners, and the popups that open or close.
 */

import { Deferred, type Promised } from '#base'
import { isException, parse } from '#el'
import type { ZovTag } from '../document/zov-tag.ts'
import { getElValue, invokeEl, setElValue } from '../model/expressions.ts'
import type { ZovNode } from '../node/zov-node.ts'
import type { PageEvent } from './page-events.ts'
import { popups } from './popups.ts'

/** What a component tells of the user's doing. */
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

/** Types of events that only tell what the user has done. */
const REPORTS = ['valueChange', 'selection', 'move']

/**
 * Whether an event works with what the page shows. Who goes back, or only closes a popup, gives up what he has entered
 * there.
 */
export function usesValues(node: ZovNode, type: string): boolean {
  const action = node.getTag().getAttribute('action')
  if (REPORTS.includes(type) || action === '__back') return false
  const isHeard = node.getTag().getAttribute(`${type}Listener`) !== undefined
  return isHeard || action !== undefined || findTags(node, type, [...LISTENERS, SHOW_POPUP]).length > 0
}

/** The child tags that an event of the type is for. */
function findTags(node: ZovNode, type: string, names: readonly string[]): ZovTag[] {
  return node
    .getTag()
    .getChildren()
    .filter(tag => names.includes(tag.getPrefixedName()) && (tag.getAttribute('type') ?? 'action') === type)
}

/** A value to be set, or a method to be called, when an event comes. */
export interface Listener {
  setsValue: boolean
  tell(): unknown
}

export function findListeners({ node, type, event }: Raised, set: (tag: ZovTag) => unknown): Listener[] {
  const call = (method: string | undefined): Listener => ({
    setsValue: false,
    tell: () => invokeListener(method, event),
  })
  const listeners = findTags(node, type, LISTENERS).map(tag =>
    tag.getName() === 'actionListener'
      ? call(tag.getAttribute('binding'))
      : { setsValue: true, tell: () => set(tag) },
  )
  if (event) listeners.push(call(node.getTag().getAttribute(`${type}Listener`)))
  return listeners
}

/** What opens and closes popups for the event. */
export function findBehaviors({ node, type }: Raised): (() => unknown)[] {
  return findTags(node, type, BEHAVIORS).map(tag =>
    tag.getName() === 'showPopupBehavior'
      ? () => popups?.processShowPopupBehavior(node, tag)
      : () => popups?.processClosePopupBehavior(node, tag),
  )
}

export function setProperty(tag: ZovTag): Promised {
  // The row's variables are gone when the value has been read.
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

/** Has the Java layer read the value itself. */
export function setPropertyThere(tag: ZovTag): Promised {
  return setElValue({
    name: getContextFree(tag, 'to'),
    value: getContextFree(tag, 'from'),
    '.valueref': true,
  })
}

function getContextFree(tag: ZovTag, attribute: 'from' | 'to'): string {
  return parse(tag.getAttribute(attribute) ?? '').toContextFreeExpression()
}

function invokeListener(method: string | undefined, event: PageEvent | null | undefined): Promised {
  return event ? invokeEl(method, [event], 'void', [event['.type']]) : invokeEl(method, [])
}

/** Whether the answer to a request is an exception, or has one for a value. */
export function isRefused(answer: unknown): boolean {
  return [answer].flat().some(isException)
}
