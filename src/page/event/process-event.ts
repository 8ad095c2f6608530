import $ from 'jquery'
import { Deferred, type Promised } from '#base'
import { flushBatchRequest, level, startBatchRequest } from '#el'
import { coverPage } from '../display/loading-indicator.ts'
import { errorHandlerImpl, hushErrors, watchErrors } from '../messages/error-handler.ts'
import { elementOf } from '../node/elements.ts'
import { getPageRootNode } from '../node/page-root.ts'
import { findShownNode } from '../node/rendering.ts'
import { isInPage, withinRow } from '../node/row-context.ts'
import { isValueTrue } from '../node/value-tests.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage } from '../platform/log-message.ts'
import { modes } from '../platform/modes.ts'
import { timed } from '../platform/timed.ts'
import { userText } from '../platform/user-text.ts'
import { runAlone } from '../update/critical-section.ts'
import { applyDataChanges } from '../update/data-changes.ts'
import { handOverEndangered, isEndangered, isWithdrawn } from '../update/field-in-use.ts'
import { getTextValue } from '../utilities/values.ts'
import { isValidated } from '../validation/groups.ts'
import { unmarkFailing } from '../validation/marks.ts'
import { requiredControlValueChanged } from '../validation/validate.ts'
import { popNonBlockingCall, pushNonBlockingCall } from './call-counter.ts'
import {
  createBatchedSetter,
  findBehaviors,
  findListeners,
  isRefused,
  type Listener,
  type Raised,
  setProperty,
  usesValues,
} from './listeners.ts'
import type { PageEvent } from './page-events.ts'
import { isKnownUnsent, noteLoss, sendAgain } from './unsent.ts'

/** The result of an event. */
interface Outcome {
  /** Whether the model has the value. */
  isStored: boolean
  /** Whether all steps have succeeded. */
  isDone: boolean
}

const FAILED: Outcome = { isStored: false, isDone: false }

/**
 * When an event covers the page, so that the user cannot press anything else: at once, or only when it takes long. The
 * latter lets the user tick one box after another.
 */
type Cover = 'atOnce' | 'whenLate'

/**
 * Processes a user action on a component: writes the changed attribute, runs the listener child tags of the event type,
 * then the listener attribute with the event, and opens or closes popups if nothing has failed. Resolves when all this
 * is over, even if a part of it failed, and before the next event begins. Rejects when there is no page.
 */
export function processZovEvent(
  target: ZovNode | JQuery,
  type: string,
  attribute?: string | null,
  newValue?: unknown,
  event?: PageEvent | null,
  cover: Cover = 'atOnce',
): Promised<[isStored: boolean, isDone: boolean], []> {
  const processed = new Deferred<[boolean, boolean], []>()
  const node = toNode(target)
  if (!getPageRootNode()) return processed.reject()
  if (modes.dtmode || !node) return processed.resolve(true, true)
  const isValue = type === 'valueChange'
  // Covered even while the event waits for its turn, so that the user does not press the next thing.
  const uncover = cover === 'atOnce' ? coverPage() : undefined
  const hasArrived = usesValues(node, type) ? sendAgain() : () => true
  runAlone(async () => {
    followModel(node)
    const hideProgress = uncover ?? showProgressLater()
    const speak = hushErrors(() => isValue && isKnownUnsent(node))
    pushNonBlockingCall()
    let outcome = FAILED
    try {
      // If a value has been lost, the user has been told, and the event must not act without it.
      if (hasArrived() && !(type === 'action' && !isValidated(node) && isWithdrawn(node))) {
        outcome = await timed('processZovEvent', type, () =>
          processEvent({ node, type, attribute, newValue, event }),
        )
      }
    } catch (error) {
      console.error(error)
    } finally {
      // If its field has gone, the lost value is no longer on screen, so commands need not wait for it.
      if (isValue && !outcome.isStored && isInPage(node)) noteLoss()
      processed.resolve(outcome.isStored, outcome.isDone)
      speak()
      hideProgress()
      popNonBlockingCall()
    }
  })
  return processed
}

/** How long an event may take before it covers the page: several responses over a slow connection. */
const PATIENCE = 1500

/** Covers the page after a delay. The returned function removes the cover. */
function showProgressLater(): () => void {
  let uncover: (() => void) | undefined
  const patience = setTimeout(() => {
    uncover = coverPage()
  }, PATIENCE)
  return () => {
    clearTimeout(patience)
    uncover?.()
  }
}

/**
 * Applies pending data changes before a step of an event. Earlier events or the model may have moved the node's row or
 * changed its key, and the Java layer finds the row by these. Changes that would hide or disable the node have to wait.
 */
function followModel(node: ZovNode): void {
  if (!isInRow(node) || isEndangered(node)) return
  // The user may be typing in another field by now. Its event comes after this one.
  handOverEndangered()
  applyDataChanges()
}

function isInRow(node: ZovNode | null): boolean {
  return node !== null && (node.getStampKey() !== null || isInRow(node.getParent()))
}

/** Returns the target's node. Older scripts pass the element instead. */
function toNode(target: ZovNode | JQuery): ZovNode | undefined {
  if (!('jquery' in target)) return target
  logMessage(level.WARNING, 'processZovEvent', 'MSG_DEPRECATED', 'processZovEvent($element)', 'its ZovNode')
  return target.data('zovNode')
}

async function processEvent(raised: Raised): Promise<Outcome> {
  const { node, type, attribute } = raised
  if (!isInPage(node)) {
    if (type === 'valueChange') tellOfLoss(node)
    return FAILED
  }
  const isInput = type === 'valueChange' && attribute === node.getAttribute('__attrToValidate')
  // Found now, as writing the value may replace the element.
  const group = isInput ? findValidationGroup(node) : []

  const converter = type === 'valueChange' && attribute === 'value' ? node.getConverter() : null
  const newValue = converter
    ? converter.getAsObject(raised.newValue as string, getTextValue(node.getAttribute('label')))
    : raised.newValue
  // The converter has already told the user what is wrong with the text.
  if (converter && newValue === undefined) return FAILED

  const tellFailure = watchErrors()
  const outcome = await store({ ...raised, newValue })
  if (outcome.isDone) outcome.isDone = await tellListeners({ ...raised, newValue })
  // A popup that opens or closes would look like success.
  if (outcome.isDone) for (const show of findBehaviors(raised)) outcome.isDone &&= await step(node, show)
  if (!outcome.isStored || !outcome.isDone) tellFailure()

  if (isInput && outcome.isStored) unmarkFailing(node)
  if (isInput && isValueTrue(node.getAttribute('required'))) {
    await step(node, () => requiredControlValueChanged($(group)))
  }
  return outcome
}

/** Tells the user that their input is lost because its field has gone. */
function tellOfLoss(node: ZovNode): void {
  const label = getTextValue(node.getAttribute('label'))
  const text = userText('MSG_NOT_STORED')
  errorHandlerImpl(null, new Error(label ? `${label}: ${text}` : text))
}

/** Writes the changed attribute. A value that a validator refuses counts as stored, but it ends the event. */
async function store({ node, attribute, newValue }: Raised): Promise<Outcome> {
  if (!attribute) return { isStored: true, isDone: true }
  const isStored = await step(node, () => node.setAttribute(attribute, newValue))
  return { isStored, isDone: isStored && !node.isRefused(attribute) }
}

/** Calls all listeners. Resolves with whether all have succeeded. */
function tellListeners(raised: Raised): Promise<boolean> {
  const isBatch = modes.useBatchProcessing && !modes.forceMockData
  return isBatch ? tellTogether(raised) : tellOneByOne(raised)
}

/**
 * Calls one listener after the other, even if a method fails. If a value cannot be set, nothing more is called: the
 * methods would act on another record than the user intended.
 */
async function tellOneByOne(raised: Raised): Promise<boolean> {
  const { node } = raised
  let isDone = true
  for (const { tell, setsValue } of findListeners(raised, setProperty)) {
    followModel(node)
    const isTold = await step(node, tell)
    if (!isTold && setsValue) return false
    isDone &&= isTold
  }
  return isDone
}

/** Does the same with fewer requests: one for each series of values, and one for each series of methods. */
async function tellTogether(raised: Raised): Promise<boolean> {
  const { node } = raised
  const listeners = findListeners(raised, createBatchedSetter())
  let isDone = true
  while (listeners.length > 0) {
    const { setsValue } = listeners[0]!
    const end = listeners.findIndex(listener => listener.setsValue !== setsValue)
    followModel(node)
    const areTold = await tellInOneRequest(node, listeners.splice(0, end < 0 ? listeners.length : end))
    if (!areTold && setsValue) return false
    isDone &&= areTold
  }
  return isDone
}

async function tellInOneRequest(node: ZovNode, listeners: Listener[]): Promise<boolean> {
  startBatchRequest()
  const told = listeners.map(({ tell }) => step(node, tell))
  const isAccepted = await new Promise<boolean>(resolve =>
    flushBatchRequest(
      false,
      (_request, answers) => resolve(!isRefused(answers)),
      () => resolve(false),
    ),
  )
  return (await Promise.all(told)).every(Boolean) && isAccepted
}

/**
 * Runs one step of an event and waits for it to end. Resolves with false if it fails; the error is logged. If the event
 * has removed its own row, later steps run without the variables of that row.
 */
async function step(node: ZovNode, work: () => unknown): Promise<boolean> {
  const attempt = () => {
    try {
      return work()
    } catch (error) {
      console.error(error)
      return Promise.reject(error)
    }
  }
  const result = isInPage(node) ? withinRow(node, attempt) : attempt()
  return Promise.resolve(result).then(
    () => true,
    () => false,
  )
}

/** Returns the validation group that the node belongs to, if there is one. */
function findValidationGroup(node: ZovNode): HTMLElement[] {
  const shown = findShownNode(node)
  const element = shown && elementOf(shown)
  return $(element ?? [])
    .closest('.zov-validationGroup')
    .get()
}
