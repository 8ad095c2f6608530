import type { NameValuePair } from '#el'
import { getValues, invokeMethod, isNull, setValues } from '../expressions.ts'
import { LogUtil, timed } from '../log.ts'
import { getTaskFlowDefinition } from '../metadata/documents.ts'
import { TaskFlowId } from '../metadata/ids.ts'
import type { Parameter, TaskFlowCallActivity, TaskFlowDefinition } from '../metadata/task-flow.ts'
import type { TaskFlowStack } from '../task-flow-stack.ts'

type Values = Map<string, unknown>

/** Calls a flow with values of the calling flow. Returns the activity with which it begins. */
export function callTaskFlow(stack: TaskFlowStack, activity: TaskFlowCallActivity): Promise<string> {
  return timed('TaskFlowCallActivityLogic.execute', async () => {
    const id = await getCalledTaskFlow(activity)
    await notify('before-listener', activity.beforeListener)
    const definition = getTaskFlowDefinition(id)
    return enterTaskFlow(stack, definition, await getInputValues(activity), activity)
  })
}

/** Enters a flow. Returns the activity with which it begins. */
export async function enterTaskFlow(
  stack: TaskFlowStack,
  definition: TaskFlowDefinition,
  inputs: Values,
  callActivity: TaskFlowCallActivity | null,
): Promise<string> {
  const { id, defaultActivityId, initializer, inputParameters } = definition
  if (!defaultActivityId) throw new Error(`TAVOc: task flow without a default activity: ${id}`)
  const missing = inputParameters.find(({ name, required }) => required && isNull(inputs.get(name)))
  if (missing) throw new Error(`TAVOc: required task flow input parameter [${missing.name}] not provided.`)

  await stack.push(definition, callActivity).catch((error: Error) => {
    throw new Error(`TAVOc: Push of task flow failed for [${id}]${error.message}`)
  })
  await setValues(assign(inputParameters, inputs))
  await notify('initializer', initializer)
  return defaultActivityId
}

/** Leaves the running flow and passes its return values to the caller. */
export async function returnFromTaskFlow(
  stack: TaskFlowStack,
  { finalizer, returnValues }: TaskFlowDefinition,
  callActivity: TaskFlowCallActivity,
): Promise<void> {
  await notify('finalizer', finalizer)
  const returned = await getNamedValues(returnValues)
  await stack.pop()
  await setValues(assign(callActivity.returnValues, returned))
  await notify('after-listener', callActivity.afterListener)
}

async function getCalledTaskFlow(activity: TaskFlowCallActivity): Promise<TaskFlowId> {
  const { dynamicTaskFlowReference, taskFlowReference } = activity
  const [reference] =
    dynamicTaskFlowReference === null ? [taskFlowReference] : await getValues([dynamicTaskFlowReference])
  const id = TaskFlowId.parse(String(reference))
  if (!id) throw new Error(`unable to parse TaskFlowId:${reference}`)
  return id
}

async function getInputValues({ inputParameters, inputParameterMap }: TaskFlowCallActivity): Promise<Values> {
  const values = await getNamedValues(inputParameters)
  const [map] = await getValues([inputParameterMap])
  if (typeof map === 'object') {
    for (const [name, value] of Object.entries(map ?? {})) values.set(name, value)
  }
  return values
}

async function getNamedValues(parameters: Parameter[]): Promise<Values> {
  const values = await getValues(parameters.map(parameter => parameter.valueExpression))
  return new Map(parameters.map(({ name }, index) => [name, values[index]]))
}

/** Returns the values to write. Without an expression, a value goes to the page-flow scope under its name. */
function assign(parameters: Parameter[], values: Values): NameValuePair[] {
  return parameters
    .map(({ name, valueExpression }) => ({
      name: valueExpression ?? `#{pageFlowScope.${name}}`,
      value: values.get(name),
    }))
    .filter(({ value }) => !isNull(value))
}

async function notify(role: string, method: string | null): Promise<void> {
  if (method === null) return
  LogUtil.fine(`calling ${role}: ${method}`)
  await invokeMethod(method)
}
