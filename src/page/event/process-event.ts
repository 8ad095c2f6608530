import $ from 'jquery'
import { Deferred, type Promised } from '#base'
import { parse } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import { getPageRootNode } from '../display/page-root.ts'
import type { ZovTag } from '../document/zov-tag.ts'
import { getElValue, invokeEl, setElValue } from '../model/expressions.ts'
import { findShownNode } from '../node/rendering.ts'
import { isValueTrue } from '../node/value-tests.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { modes } from '../platform/modes.ts'
import { timed } from '../platform/timed.ts'
import { runAlone } from '../update/critical-section.ts'
import { popNonBlockingCall, pushNonBlockingCall } from '../utilities/call-counter.ts'
import { requiredControlValueChanged } from '../validation/index.ts'
import type { PageEvent } from './page-events.ts'
import { popups } from './popups.ts'
import { withinRow } from './row-context.ts'

/** What a component tells of the user's doing. */
interface Raised {
  node: ZovNode
  type: string
  attribute?: string | null
  newValue?: unknown
  event?: PageEvent | null
}

/**
 * Processes what the user did with a component: writes the changed attribute, runs the listener child tags of the
 * event type, then the listener attribute with the event. Resolves when all that is over, also where a part of it
 * failed, and before the next event begins. Rejects when there is no page.
 */
export function processZovEvent(
  node: ZovNode,
  type: string,
  attribute?: string | null,
  newValue?: unknown,
  event?: PageEvent | null,
): Promised<[], []> {
  const processed = new Deferred<[], []>()
  if (!getPageRootNode()) return processed.reject()
  if (modes.dtmode) return processed.resolve()
  runAlone(async () => {
    showLoadingIndicator()
    pushNonBlockingCall()
    try {
      await timed('processZovEvent', type, () => processEvent({ node, type, attribute, newValue, event }))
    } catch (error) {
      console.error(error)
    } finally {
      processed.resolve()
      hideLoadingIndicator()
      popNonBlockingCall()
    }
  })
  return processed
}

async function processEvent({ node, type, attribute, newValue, event }: Raised): Promise<void> {
  const isInput = type === 'valueChange' && attribute === node.getAttribute('__attrToValidate')
  // Looked for now, as the written value may bring a new element.
  const group = isInput ? findValidationGroup(node) : []

  if (attribute) {
    const converter = type === 'valueChange' && attribute === 'value' ? node.getConverter() : null
    const value = converter ? converter.getAsObject(newValue as string) : newValue
    // The converter has told the user what is wrong with the text.
    if (converter && value === undefined) return
    await step(node, () => node.setAttribute(attribute, value))
  }
  for (const tag of node.getTag().getChildren()) {
    if ((tag.getAttribute('type') ?? 'action') === type) await step(node, () => runListener(node, tag, event))
  }
  if (event) await step(node, () => invokeListener(node.getTag().getAttribute(`${type}Listener`), event))
  if (isInput && isValueTrue(node.getAttribute('required'))) {
    await step(node, () => requiredControlValueChanged($(group)))
  }
}

/**
 * Does something while the variables of the node's row are in place, and waits until it is over. A node that has left
 * the page does nothing more. What fails has been reported where it failed; the other steps still run.
 */
async function step(node: ZovNode, work: () => unknown): Promise<void> {
  const result = withinRow(node, () => {
    try {
      return work()
    } catch (error) {
      console.error(error)
    }
  })
  await Promise.resolve(result).catch(() => {})
}

function runListener(node: ZovNode, tag: ZovTag, event: PageEvent | null | undefined): unknown {
  switch (tag.getPrefixedName()) {
    case 'zov:setPropertyListener':
      return setProperty(tag.getAttribute('from') ?? '', tag.getAttribute('to') ?? '')
    case 'zov:actionListener':
      return invokeListener(tag.getAttribute('binding'), event)
    case 'zov:showPopupBehavior':
      return popups?.processShowPopupBehavior(node, tag)
    case 'zov:closePopupBehavior':
      return popups?.processClosePopupBehavior(node, tag)
  }
}

function setProperty(from: string, to: string): Promised {
  // The row's variables are gone when the value has been read.
  const name = parse(to).toContextFreeExpression()
  const written = new Deferred()
  getElValue(from).done((_request, [read]) => {
    if (!read || read['.exception']) written.resolve()
    else setElValue({ name, value: read.value }).always(() => written.resolve())
  })
  return written
}

function invokeListener(method: string | undefined, event: PageEvent | null | undefined): Promised {
  return event ? invokeEl(method, [event], 'void', [event['.type']]) : invokeEl(method, [])
}

/** The element whose required fields are judged together with the node's. */
function findValidationGroup(node: ZovNode): HTMLElement[] {
  const shown = findShownNode(node)
  const element = shown && document.getElementById(shown.getId())
  return $(element ?? [])
    .closest('.zov-validationGroup')
    .get()
}
