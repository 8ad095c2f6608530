import $ from 'jquery'
import { Deferred, type Promised } from '#base'
import { flushBatchRequest, level, parse, startBatchRequest } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import type { ZovTag } from '../document/zov-tag.ts'
import { getElValue, invokeEl, setElValue } from '../model/expressions.ts'
import { elementOf } from '../node/elements.ts'
import { getPageRootNode } from '../node/page-root.ts'
import { findShownNode } from '../node/rendering.ts'
import { isInPage, withinRow } from '../node/row-context.ts'
import { isValueTrue } from '../node/value-tests.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { timed } from '../platform/timed.ts'
import { runAlone } from '../update/critical-section.ts'
import { applyDataChanges } from '../update/data-changes.ts'
import { requiredControlValueChanged } from '../validation/validate.ts'
import { popNonBlockingCall, pushNonBlockingCall } from './call-counter.ts'
import type { PageEvent } from './page-events.ts'
import { popups } from './popups.ts'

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
 * failed, and before the next event begins: with false when the model has not got the value. Rejects when there is no
 * page.
 */
export function processZovEvent(
  target: ZovNode | JQuery,
  type: string,
  attribute?: string | null,
  newValue?: unknown,
  event?: PageEvent | null,
): Promised<[isStored: boolean], []> {
  const processed = new Deferred<[boolean], []>()
  const node = toNode(target)
  if (!getPageRootNode()) return processed.reject()
  if (modes.dtmode || !node) return processed.resolve(true)
  const isValue = type === 'valueChange'
  // Also while it waits for its turn: the user would press the next thing.
  if (!isValue) showLoadingIndicator()
  runAlone(async () => {
    // The event before may have put the row in another place.
    if (isKnownByPlace(node)) applyDataChanges()
    const hideProgress = isValue ? showProgressLater() : hideLoadingIndicator
    pushNonBlockingCall()
    let isStored = false
    try {
      isStored = await timed('processZovEvent', type, () =>
        processEvent({ node, type, attribute, newValue, event }),
      )
    } catch (error) {
      console.error(error)
    } finally {
      processed.resolve(isStored)
      hideProgress()
      popNonBlockingCall()
    }
  })
  return processed
}

/** How long a value may be on its way before the page waits for it: several answers of a slow connection. */
const PATIENCE = 1500

/** Leaves the page to who ticks one box after the other, for a while. The answer takes the cover away. */
function showProgressLater(): () => void {
  let isShown = false
  const patience = setTimeout(() => {
    isShown = true
    showLoadingIndicator()
  }, PATIENCE)
  return () => {
    clearTimeout(patience)
    if (isShown) hideLoadingIndicator()
  }
}

/** Whether the node stands in a row of a plain list, which the model finds by its place alone. */
function isKnownByPlace(node: ZovNode): boolean {
  const list = node.getParent()
  if (!list) return false
  const isOfPlainList = node.getStampKey() !== null && Array.isArray(list.getAttribute('value'))
  return isOfPlainList || isKnownByPlace(list)
}

/** Older scripts name the element instead of the node. */
function toNode(target: ZovNode | JQuery): ZovNode | undefined {
  if (!('jquery' in target)) return target
  logMessage(level.WARNING, 'processZovEvent', 'MSG_DEPRECATED', 'processZovEvent($element)', 'its ZovNode')
  return target.data('zovNode')
}

async function processEvent(raised: Raised): Promise<boolean> {
  const { node, type, attribute } = raised
  if (!isInPage(node)) return false
  const isInput = type === 'valueChange' && attribute === node.getAttribute('__attrToValidate')
  // Looked for now, as the written value may bring a new element.
  const group = isInput ? findValidationGroup(node) : []

  const converter = type === 'valueChange' && attribute === 'value' ? node.getConverter() : null
  const newValue = converter ? converter.getAsObject(raised.newValue as string) : raised.newValue
  // The converter has told the user what is wrong with the text.
  if (converter && newValue === undefined) return false

  const isBatch = modes.useBatchProcessing && !modes.forceMockData
  const isStored = await (isBatch ? tellInOneRequest : tellStepByStep)({ ...raised, newValue })
  if (isInput && isValueTrue(node.getAttribute('required'))) {
    await step(node, () => requiredControlValueChanged($(group)))
  }
  return isStored
}

/** One call of the Java layer after the other: each finds what the one before has changed. */
async function tellStepByStep({ node, type, attribute, newValue, event }: Raised): Promise<boolean> {
  const isStored = !attribute || (await step(node, () => node.setAttribute(attribute, newValue)))
  for (const tag of findListeners(node, type)) await step(node, () => runListener(node, tag, event))
  if (event) await step(node, () => invokeListener(node.getTag().getAttribute(`${type}Listener`), event))
  return isStored
}

/** All calls of the Java layer in one request. Popups open or close when it is answered. */
async function tellInOneRequest({ node, type, attribute, newValue, event }: Raised): Promise<boolean> {
  const behaviors: ZovTag[] = []
  let answered: Promise<unknown>
  startBatchRequest()
  try {
    withinRow(node, () => {
      if (attribute) node.setAttribute(attribute, newValue)
      for (const tag of findListeners(node, type)) {
        if (tag.getName() === 'setPropertyListener') setPropertyThere(tag)
        else if (tag.getName() === 'actionListener') runListener(node, tag, event)
        else behaviors.push(tag)
      }
      if (event) invokeListener(node.getTag().getAttribute(`${type}Listener`), event)
    })
  } finally {
    answered = new Promise((resolve, reject) =>
      flushBatchRequest(false, resolve, (_request, exception) => reject(exception)),
    )
  }
  await answered
  for (const tag of behaviors) await step(node, () => runListener(node, tag, event))
  return true
}

/** Does one thing of an event and waits until it is over. False when it fails: that has been reported there. */
async function step(node: ZovNode, work: () => unknown): Promise<boolean> {
  const result = withinRow(node, () => {
    try {
      return work()
    } catch (error) {
      console.error(error)
      return Promise.reject(error)
    }
  })
  return Promise.resolve(result).then(
    () => true,
    () => false,
  )
}

/** The child tags that an event of the type is for. */
function findListeners(node: ZovNode, type: string): ZovTag[] {
  return node
    .getTag()
    .getChildren()
    .filter(tag => LISTENERS.has(tag.getPrefixedName()) && (tag.getAttribute('type') ?? 'action') === type)
}

const LISTENERS = new Set([
  'zov:setPropertyListener',
  'zov:actionListener',
  'zov:showPopupBehavior',
  'zov:closePopupBehavior',
])

function runListener(node: ZovNode, tag: ZovTag, event: PageEvent | null | undefined): unknown {
  switch (tag.getName()) {
    case 'setPropertyListener':
      return setProperty(tag)
    case 'actionListener':
      return invokeListener(tag.getAttribute('binding'), event)
    case 'showPopupBehavior':
      return popups?.processShowPopupBehavior(node, tag)
    case 'closePopupBehavior':
      return popups?.processClosePopupBehavior(node, tag)
  }
}

function setProperty(tag: ZovTag): Promised {
  // The row's variables are gone when the value has been read.
  const name = getContextFree(tag, 'to')
  const written = new Deferred()
  getElValue(tag.getAttribute('from') ?? '').done((_request, [read]) => {
    if (!read || read['.exception']) written.resolve()
    else setElValue({ name, value: read.value }).always(() => written.resolve())
  })
  return written
}

/** Has the Java layer read the value itself. */
function setPropertyThere(tag: ZovTag): void {
  setElValue({ name: getContextFree(tag, 'to'), value: getContextFree(tag, 'from'), '.valueref': true })
}

function getContextFree(tag: ZovTag, attribute: 'from' | 'to'): string {
  return parse(tag.getAttribute(attribute) ?? '').toContextFreeExpression()
}

function invokeListener(method: string | undefined, event: PageEvent | null | undefined): Promised {
  return event ? invokeEl(method, [event], 'void', [event['.type']]) : invokeEl(method, [])
}

/** The element whose required fields are judged together with the node's. */
function findValidationGroup(node: ZovNode): HTMLElement[] {
  const shown = findShownNode(node)
  const element = shown && elementOf(shown)
  return $(element ?? [])
    .closest('.zov-validationGroup')
    .get()
}
