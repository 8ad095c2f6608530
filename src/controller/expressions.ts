import {
  askInOrder,
  type Callback,
  getContextId,
  getLocalValue,
  getValue,
  invoke,
  isJavaAvailable,
  type ManagedBeanDefinition,
  type NameValuePair,
  popPageFlowScope as popScope,
  pushPageFlowScope as pushScope,
  setBeanDefinitions as sendBeanDefinitions,
  setContext,
  setValue,
} from '#el'
import { LogUtil } from './log.ts'

/**
 * The controller's access to the expression layer. Without a Java layer, as in a plain browser, values come from the
 * local cache, and operations on methods, scopes and beans are skipped.
 */

/** Returns the values of the expressions in order, or null for those without a response. Rejects if a read fails. */
export async function getValues(expressions: readonly (string | null)[]): Promise<unknown[]> {
  const asked = expressions.filter(expression => expression !== null)
  if (asked.length === 0) return expressions.map(() => null)
  const pairs: NameValuePair[] = isJavaAvailable()
    ? await answerTo((success, failed) => getValue(asked, success, failed))
    : asked.map(name => ({ name, value: getLocalValue(name) }))
  // The response may lack some expressions, and has additional pairs for their terms, so values are matched by name.
  const answers = new Map(pairs.map(pair => [pair.name, pair]))
  return expressions.map(expression => {
    const answer = answers.get(expression ?? '')
    if (answer?.['.exception']) throw new Error(messageOf(answer.value))
    return withoutMarker(answer?.value)
  })
}

export async function setValues(pairs: NameValuePair[]): Promise<void> {
  if (pairs.length === 0) return
  const written: NameValuePair[] = await answerTo((success, failed) => setValue(pairs, success, failed))
  const refused = written.find(pair => pair['.exception'])
  if (refused) throw new Error(messageOf(refused.value))
}

export function invokeMethod(
  expression: string,
  types: string[] = [],
  values: unknown[] = [],
): Promise<unknown> {
  return askJava(`no Java layer to invoke ${expression}`, (success, failed) =>
    invoke(expression, values, null, types, success, failed),
  )
}

/** Runs `work` while "#{bindings...}" reads from the binding container at a path. */
export async function inBindingContainer<Result>(path: string, work: () => Promise<Result>): Promise<Result> {
  const previous = await step('Failed to get the current binding container path', getBindingContainer())
  try {
    await step(`failed to set the binding container path to: ${path}`, setBindingContainer(path))
    const result = await work()
    await step(
      'failed to restore binding container following activity execute',
      setBindingContainer(previous),
    )
    return result
  } catch (error) {
    // The error to report is the first one. A container whose response was lost may be current nevertheless.
    await setBindingContainer(previous).catch(() => {})
    throw error
  }
}

async function getBindingContainer(): Promise<string | null> {
  return (await askJava('using mock getBindingContainerPath', getContextId)) as string | null
}

async function setBindingContainer(path: string | null): Promise<void> {
  LogUtil.fine(`setting binding container to: ${path}`)
  await askJava('using mock setBindingContainerPath', (success, failed) => setContext(path, success, failed))
}

export async function pushPageFlowScope(): Promise<void> {
  await askJava('pushing a pageFlowScope', pushScope)
}

export async function popPageFlowScope(): Promise<void> {
  await askJava('popping the pageFlowScope', popScope)
}

/**
 * Begins a page-flow scope and replaces the beans, in one request. `begun` is called once the scope exists, whether or
 * not the Java layer then accepts the beans.
 */
export async function beginPageFlow(definitions: ManagedBeanDefinition[], begun: () => void): Promise<void> {
  LogUtil.fine(`beginning a pageFlowScope, defining ${definitions.length} managed beans`)
  if (!isJavaAvailable()) {
    begun()
    return
  }
  const ask = () => {
    pushScope(null, null)
    sendBeanDefinitions(definitions, null, null)
  }
  await new Promise<void>((resolve, reject) =>
    askInOrder(ask, (done, failure) => {
      if (done > 0) begun()
      if (done === 1) LogUtil.severe('Failed to set managed bean definitions.')
      if (failure === undefined) resolve()
      else reject(new Error(messageOf(failure)))
    }),
  )
}

/** Replaces all bean definitions of the Java layer. */
export async function setBeanDefinitions(definitions: ManagedBeanDefinition[]): Promise<void> {
  const message = `defining ${definitions.length} managed beans`
  LogUtil.fine(message)
  await askJava(message, (success, failed) => sendBeanDefinitions(definitions, success, failed))
}

/** Converts a value to a boolean: true, 1, "1", "true" and "TRUE" count as true. */
export function resultToBoolean(value: unknown): boolean {
  const answer = value instanceof Boolean ? value.valueOf() : value
  if (typeof answer === 'object') return false
  return Number(answer) === 1 || String(answer).toLowerCase() === 'true'
}

/** Waits for a step. If it fails, rejects with an error that says which step it was. */
export async function step<Result>(failure: string, result: Promise<Result>): Promise<Result> {
  try {
    return await result
  } catch (cause) {
    throw new Error(failure, { cause })
  }
}

type Operation = (success: Callback, failed: Callback) => void

async function askJava(passedOver: string, operation: Operation): Promise<unknown> {
  if (isJavaAvailable()) return withoutMarker(await answerTo(operation))
  LogUtil.fine(passedOver)
  return null
}

function answerTo<Answer>(operation: Operation): Promise<Answer> {
  return new Promise((resolve, reject) => {
    operation(
      (_request, answer) => resolve(answer),
      (_request, error) => reject(new Error(messageOf(error))),
    )
  })
}

/** Whether a value is missing. False, 0 and the empty text are values. */
export function isNull(value: any): value is null | undefined {
  return value === undefined || value === null || value['.null'] === true
}

function withoutMarker(value: unknown): unknown {
  return isNull(value) ? null : value
}

function messageOf(error: any): string {
  return error?.message || error?.name || String(error)
}
