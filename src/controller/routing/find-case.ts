import { getValues, resultToBoolean, step } from '../expressions.ts'
import { LogUtil } from '../log.ts'
import type { ControlFlowCase, ControlFlowRule } from '../metadata/control-flow-rule.ts'

type Rules = ReadonlyMap<string, ControlFlowRule>

/**
 * Returns the case that follows an outcome of an activity. The most specific rule that has a case for the outcome
 * decides. If the guard of that case is false, the whole rule is skipped, including its default case.
 */
export async function findControlFlowCase(
  rules: Rules,
  activityId: string | null,
  outcome: string | null,
): Promise<ControlFlowCase | null> {
  for (const rule of findRules(rules, activityId)) {
    const found = rule.getControlFlowCase(outcome)
    if (found && (await isGuardTrue(found.guardCondition))) return found
  }
  return null
}

/** Returns the activity's own rule, then those with a matching pattern, the longest pattern first. */
export function findRules(rules: Rules, activityId: string | null): ControlFlowRule[] {
  const keys = ['*']
  if (activityId !== null) {
    for (let length = 1; length < activityId.length; length++) keys.unshift(`${activityId.slice(0, length)}*`)
    keys.unshift(activityId)
  }
  return keys.flatMap(key => rules.get(key) ?? [])
}

async function isGuardTrue(guard: string | null): Promise<boolean> {
  if (guard === null) return true
  LogUtil.fine(`evaluateing control flow guard condition: ${guard}`)
  const [value] = await step(
    `TAVOc: evaluation of control flow guard condition failed: ${guard}`,
    getValues([guard]),
  )
  return resultToBoolean(value)
}
