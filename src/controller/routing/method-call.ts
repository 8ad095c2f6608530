import { getValues, invokeMethod, setValues } from '../expressions.ts'
import { timed } from '../log.ts'
import type { MethodCallActivity } from '../metadata/task-flow.ts'

/** Calls the activity's method and stores its result; returns the outcome. */
export function callMethod(activity: MethodCallActivity): Promise<string | null> {
  return timed('MethodCallActivityLogic.execute', async () => {
    const { method, parameters, returnValue, fixedOutcome, convertToString } = activity
    const values = await getValues(parameters.map(parameter => parameter.valueExpression))
    const types = parameters.map(parameter => parameter.type)
    const result = await invokeMethod(method ?? '', types, values)
    if (returnValue !== null) await setValues([{ name: returnValue, value: result }])
    if (fixedOutcome !== null) return fixedOutcome
    return convertToString && result !== null ? String(result) : null
  })
}
