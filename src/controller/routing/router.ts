import { getValues, resultToBoolean } from '../expressions.ts'
import { timed } from '../log.ts'
import type { RouterActivity } from '../metadata/task-flow.ts'

/** Returns the outcome of the first case that is true. Later cases are not evaluated. */
export function chooseOutcome({ cases, defaultOutcome }: RouterActivity): Promise<string | null> {
  return timed('RouterActivityLogic.execute', async () => {
    for (const { expression, outcome } of cases) {
      const [value] = await getValues([expression])
      if (resultToBoolean(value)) return outcome
    }
    return defaultOutcome
  })
}
