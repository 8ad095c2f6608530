import { getTaskFlowStack } from '../context.ts'
import { inBindingContainer } from '../expressions.ts'
import { LogUtil } from '../log.ts'
import { DEFAULT_TRANSITION } from '../metadata/control-flow-rule.ts'
import { getActivityPath, locateActivity, type TaskFlowId } from '../metadata/ids.ts'
import type { Activity, TaskFlowDefinition } from '../metadata/task-flow.ts'
import { NavigationResult } from '../navigation-result.ts'
import type { TaskFlowStack } from '../task-flow-stack.ts'
import { selectView } from '../view-history.ts'
import { findControlFlowCase } from './find-case.ts'
import { goBack, isBackOutcome } from './go-back.ts'
import { callMethod } from './method-call.ts'
import { chooseOutcome } from './router.ts'
import { showAgain, showNew } from './show-view.ts'
import { callTaskFlow, returnFromTaskFlow } from './task-flow-call.ts'

/** More activities than any navigation needs: they go round in a circle. */
const MAX_ACTIVITIES = 1000

/** Where routing stands: the rules of `from` decide what follows the outcome, unless `next` is already known. */
export interface Position {
  from: string | null
  outcome: string | null
  next: string | null
}

/** Runs activities until one of them is a view, or until no rule leads further. */
export async function route(start: Position): Promise<NavigationResult> {
  const stack = getTaskFlowStack()
  const { view } = stack.current
  try {
    return await runActivities(stack, start)
  } catch (error) {
    // What stopped the navigation is the failure to report.
    await stack.popFlowsWithoutView().catch(() => {})
    // When the flow on screen has been left already, its caller's view is the one to go on from.
    if (stack.current.view && stack.current.view !== view) selectView(stack.current.view, false)
    throw error
  }
}

async function runActivities(stack: TaskFlowStack, start: Position): Promise<NavigationResult> {
  const startedIn = stack.current
  let { from, outcome, next } = start
  let transition = DEFAULT_TRANSITION
  let returned = false

  for (let count = 0; count < MAX_ACTIVITIES; count++) {
    if (next === null) {
      if (isBackOutcome(outcome)) return goBack(stack)
      const followed = await findControlFlowCase(stack.current.definition.controlFlowRules, from, outcome)
      if (!followed || followed.targetActivityId === null) {
        if (!isCall(stack.current.definition, from)) reportLost(stack.current.definition.id, from, outcome)
        return stay(stack, returned)
      }
      next = followed.targetActivityId
      transition = followed.transition
    }

    const flow = stack.current
    const activity = findActivity(flow.definition, next)
    const path = getActivityPath(flow.definition.id, activity.id)
    LogUtil.fine(`TAVOc: executing ControlFlowEngine.executeActivity(), activityId=${path}`)
    from = activity.id
    next = null

    switch (activity.type) {
      case 'view': {
        const isOnScreen = flow === startedIn && activity.id === start.from
        if (isOnScreen && flow.view) return showAgain(flow.view, transition)
        return showNew(flow, activity, transition, !returned)
      }
      case 'router':
        outcome = await chooseOutcome(activity)
        break
      case 'method-call':
        outcome = await inBindingContainer(path, () => callMethod(activity))
        break
      case 'task-flow-call':
        next = await inBindingContainer(path, () => callTaskFlow(stack, activity))
        outcome = null
        break
      case 'task-flow-return': {
        const { callActivity } = flow
        if (!callActivity) return stay(stack, returned)
        await inBindingContainer(path, () => returnFromTaskFlow(stack, flow.definition, callActivity))
        from = callActivity.id
        outcome = activity.outcome
        returned = true
      }
    }
  }
  const last = locateActivity(stack.current.definition.id, from ?? '')
  throw new Error(`TAVOc: no view after ${MAX_ACTIVITIES} activities, the last one: ${last}`)
}

/** Ids count in the running flow alone; a call is the only way into another one. */
function findActivity({ id, activities }: TaskFlowDefinition, activityId: string): Activity {
  const activity = activities.get(activityId)
  if (!activity) throw new Error(`TAVOc: failed to find activity: ${locateActivity(id, activityId)}`)
  return activity
}

/** After a call without a rule, the view that has called the flow comes back. */
function isCall({ activities }: TaskFlowDefinition, from: string | null): boolean {
  return activities.get(from ?? '')?.type === 'task-flow-call'
}

/** A method says with no outcome that the view stays; any other outcome was meant to lead somewhere. */
function reportLost(flow: TaskFlowId | null, from: string | null, outcome: string | null): void {
  if (outcome === null) return
  LogUtil.severe(`TAVOc: nothing follows the outcome "${outcome}" of ${locateActivity(flow, from ?? '')}`)
}

/** No view follows. The one on screen stays, or the caller's comes back when its flow has been left. */
async function stay(stack: TaskFlowStack, returned: boolean): Promise<NavigationResult> {
  await stack.popFlowsWithoutView()
  const { view } = stack.current
  return returned && view
    ? showAgain(view, DEFAULT_TRANSITION)
    : new NavigationResult(false, false, null, null, DEFAULT_TRANSITION, false)
}
