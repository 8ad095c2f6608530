import $ from 'jquery'
import { Deferred, type Promised } from '#base'
import type { NameValuePair } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import { addMessage } from '../messages/message-box.ts'
import { getElValue, setElValue } from '../model/expressions.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { timed } from '../platform/timed.ts'
import { runAlone } from '../update/critical-section.ts'
import { getObjectValue } from '../utilities/values.ts'
import {
  expressionOf,
  findControls,
  findFailures,
  readList,
  UNSET_LIST,
  type ValidationData,
} from './failures.ts'
import { findBehaviors, findNamedGroups, isJudged, markJudged, nodeOf } from './groups.ts'
import { running } from './running.ts'

/**
 * Judges the groups that a command's "validationBehavior" tags name, and shows what is wrong in them. Rejected when
 * the command must not act: an error was found, or the same command is being validated already.
 */
export function validate(command: Element | JQuery): Promised<[], []> {
  const verdict = new Deferred<[], []>()
  const element = $(command as HTMLElement)[0]
  const node = element && nodeOf(element)
  if (!node || findBehaviors(node).length === 0) return verdict.resolve()
  if (running.has(node)) return verdict.reject()
  running.add(node)
  showLoadingIndicator()
  timed('zov.validate', node.getId(), () => judge(element, node))
    .finally(() => {
      running.delete(node)
      hideLoadingIndicator()
    })
    .then(
      failures => {
        if (!failures) return verdict.resolve()
        showFailures(failures)
        verdict.reject()
      },
      error => {
        console.error(error)
        verdict.reject()
      },
    )
  return verdict
}

/** What keeps the command from acting. */
async function judge(element: Element, command: ZovNode): Promise<ValidationData | undefined> {
  const groups = await findNamedGroups(element, command)
  if (groups.length === 0) return undefined
  // What the user entered last is still on its way to the model.
  await new Promise<void>(resolve => runAlone(resolve))
  await judgeUnsetValues(groups)
  for (const group of groups) markJudged(nodeOf(group)!)
  const { data, hasError } = await findFailures(groups, () => true)
  return hasError ? data : undefined
}

/** Writes back the values that the user never entered, so that the Java layer judges them too. */
async function judgeUnsetValues(groups: readonly Element[]): Promise<void> {
  const unset = await readList<string[]>(UNSET_LIST, [])
  if (unset.length === 0) return
  const watched = new Set(groups.flatMap(findControls).map(expressionOf))
  const names = unset.filter(text => watched.has(text))
  if (names.length === 0) return
  const pairs = await new Promise<NameValuePair[]>(resolve =>
    getElValue(names).done((_request, read) => resolve(read)),
  )
  const known = pairs.filter(pair => !pair['.exception'])
  if (known.length === 0) return
  const written = setElValue(known.map(({ name, value }) => ({ name, value: getObjectValue(value) })))
  await new Promise<void>(resolve => written.always(() => resolve()))
}

function showFailures(data: ValidationData): void {
  for (const { invalid, required } of Object.values(data)) {
    for (const { name, value } of invalid.flat()) addMessage(name.toLowerCase(), value)
    for (const text of required) addMessage('error', text)
  }
}

/** Judges groups outside a command. Empty controls count where their group has been judged before. */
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

/** The user has changed a required control: from now on the empty controls of its group count. */
export function requiredControlValueChanged(group: Element | JQuery): void {
  const element = $(group as HTMLElement)[0]
  const node = element && nodeOf(element)
  if (node && running.size === 0) markJudged(node)
}
