import $ from 'jquery'
import { Deferred, type Promised } from '#base'
import { coverPage } from '../display/loading-indicator.ts'
import { replaceRefused, usesValues } from '../event/listeners.ts'
import { isUnsent, sendAgain } from '../event/unsent.ts'
import { errorHandlerImpl } from '../messages/error-handler.ts'
import { addMessage } from '../messages/message-box.ts'
import { setElValue } from '../model/expressions.ts'
import { nodeOf } from '../node/elements.ts'
import { isValueTrue } from '../node/value-tests.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { modes } from '../platform/modes.ts'
import { timed } from '../platform/timed.ts'
import { runAlone } from '../update/critical-section.ts'
import { catchUp } from '../update/data-changes.ts'
import { isWithdrawn } from '../update/field-in-use.ts'
import { getObjectValue } from '../utilities/values.ts'
import {
  expressionOf,
  findControls,
  findFailures,
  INVALID_LIST,
  UNSET_LIST,
  VALID_LIST,
  type ValidationData,
} from './failures.ts'
import { findBehaviors, findNamedGroups, isJudged, markJudged } from './groups.ts'
import { markFailing, unmarkFailing } from './marks.ts'
import { readValues } from './reading.ts'
import { refusals, running } from './running.ts'

/**
 * Validates the groups that a command's "validationBehavior" tags name, and shows the errors. Rejects when the command
 * must not act: an error was found, or the same command is already being validated.
 */
export function validate(command: Element | JQuery): Promised<[], []> {
  const verdict = new Deferred<[], []>()
  const element = $(command as HTMLElement)[0]
  const node = element && nodeOf(element)
  if (!node || modes.dtmode || findBehaviors(node).length === 0) return verdict.resolve()
  if (running.has(node)) return verdict.reject()
  running.add(node)
  const uncover = coverPage()
  timed('zov.validate', node.getId(), () => judge(node))
    .catch((error): Judgement => {
      console.error(error)
      return { mayAct: false, data: {}, watched: new Set() }
    })
    .then(({ mayAct, data, watched }) => {
      running.delete(node)
      uncover()
      if (!mayAct) showFailures(data)
      for (const { request, exception } of refusals.splice(0)) {
        if (!watched.has(request)) errorHandlerImpl(request, exception)
      }
      if (mayAct) verdict.resolve()
      else verdict.reject()
    })
  return verdict
}

interface Judgement {
  mayAct: boolean
  data: ValidationData
  /** The expressions of the controls that were validated. */
  watched: ReadonlySet<unknown>
}

async function judge(command: ZovNode): Promise<Judgement> {
  // What the user entered last may still be on its way to the model, or may have failed to reach it. Only a command that
  // goes back can do without it, unless it validates that.
  const needsValues = usesValues(command, 'action') || (await findNamedGroups(command, false)).length > 0
  const hasArrived = needsValues ? sendAgain() : () => true
  return new Promise((resolve, reject) => {
    runAlone(() => judgeGroups(command, hasArrived).then(resolve, reject))
  })
}

/** Validates groups. The page must not change meanwhile, as a group that is re-rendered would be missed. */
async function judgeGroups(command: ZovNode, hasArrived: () => boolean): Promise<Judgement> {
  // What the user has just entered may decide which groups and fields count.
  await catchUp()
  // Not later: validating writes values back, and the model may disable the command because of that.
  if (isWithdrawn(command)) return { mayAct: false, data: {}, watched: new Set() }
  const groups = await findNamedGroups(command, true)
  if (groups.length === 0) return { mayAct: hasArrived(), data: {}, watched: new Set() }
  const controls = groups.flatMap(findControls)
  await judgeUnsetValues(controls)
  for (const group of groups) markJudged(nodeOf(group)!)
  const { data, hasError, failing } = await findFailures(groups, () => true, controls.filter(isUnsent))
  for (const control of controls) {
    if (isUnsent(control)) continue
    unmarkFailing(control)
    if (failing.has(control)) markFailing(control)
  }
  return { mayAct: !hasError && hasArrived(), data, watched: new Set(controls.map(expressionOf)) }
}

/**
 * Writes back the values that the user never entered, so that the Java layer validates them, too. This includes those
 * that have replaced a refused one, which the Java layer may still hold against them.
 */
async function judgeUnsetValues(controls: readonly ZovNode[]): Promise<void> {
  const [unset, valid, invalid] = await readValues([UNSET_LIST, VALID_LIST, INVALID_LIST])
  const given = new Set<string>(getObjectValue(unset!.value))
  const refused = Object.keys(Object(getObjectValue(invalid!.value)))
  const judged = new Set<string>([...(getObjectValue(valid!.value) ?? []), ...refused])
  const isShown = (control: ZovNode) => control.isRefused(control.getAttribute('__attrToValidate'))
  const shown = refused.length > 0 ? findControls(document.body).filter(isShown).map(expressionOf) : []
  for (const name of refused) if (!shown.includes(name)) given.add(name)
  const names = controls.flatMap(control => {
    const name = expressionOf(control)
    // A value that was loaded with its row is in none of the lists.
    const isUnset = name && (given.has(name) || (isEditableInRow(control) && !judged.has(name)))
    return isUnset ? name : []
  })
  if (names.length === 0) return
  // A value that could not be read must not be overwritten with null.
  const known = (await readValues([...new Set(names)])).filter(pair => !pair['.exception'])
  if (known.length === 0) return
  const written = setElValue(known.map(({ name, value }) => ({ name, value: getObjectValue(value) })))
  await new Promise<void>(resolve => written.always(() => resolve()))
  // A hidden field may still have the refused entry, which nothing would hold against it any more.
  for (const name of names) if (refused.includes(name)) replaceRefused(name.slice(2, -1))
}

function isEditableInRow(control: ZovNode): boolean {
  const isInert = ['readOnly', 'disabled'].some(name => isValueTrue(control.getAttribute(name)))
  let node: ZovNode | null = control
  while (node && node.getStampKey() === null) node = node.getParent()
  return node !== null && !isInert
}

function showFailures(data: ValidationData): void {
  for (const { invalid, required } of Object.values(data)) {
    for (const { name, value } of invalid.flat()) addMessage(name.toLowerCase(), value)
    for (const text of required) addMessage('error', text)
  }
}

/** Validates groups outside a command. Empty controls only count in groups that have been validated before. */
export function buildValidationData(
  groups: readonly (Element | JQuery)[],
): Promised<[data?: ValidationData], [data: ValidationData]> {
  const result = new Deferred<[data?: ValidationData], [data: ValidationData]>()
  const elements = groups.flatMap(group => $(group as HTMLElement).get(0) ?? [])
  if (elements.length === 0) return result.resolve()
  findFailures(elements, isJudged).then(({ data, hasError }) =>
    hasError ? result.reject(data) : result.resolve(data),
  )
  return result
}

/** Called when the user has changed a required control. From now on, the empty controls of its group count. */
export function requiredControlValueChanged(group: Element | JQuery): void {
  const element = $(group as HTMLElement)[0]
  const node = element && nodeOf(element)
  if (node && running.size === 0) markJudged(node)
}
