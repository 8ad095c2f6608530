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

/** The maximum number of activities in one navigation. No navigation needs so many unless they form a loop. */
const MAX_ACTIVITIES = 1000

/** The current position. The rules of `from` decide what follows the outcome, unless `next` is already known. */
export interface Position {
  from: string | null
  outcome: string | null
  next: string | null
}

/** Runs activities until one of them is a view, or until there is no matching rule. */
export async function route(start: Position): Promise<NavigationResult> {
  const stack = getTaskFlowStack()
  const { view } = stack.current
  try {
    return await runActivities(stack, start)
  } catch (error) {
    // The error to report is the one that stopped the navigation.
    await stack.popFlowsWithoutView().catch(() => {})
    // If the flow on screen has already been left, the user continues from the view that called it.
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

/** Returns an activity of the running flow. Ids are local to a flow, and only a call leads into another one. */
function findActivity({ id, activities }: TaskFlowDefinition, activityId: string): Activity {
  const activity = activities.get(activityId)
  if (!activity) throw new Error(`TAVOc: failed to find activity: ${locateActivity(id, activityId)}`)
  return activity
}

/** Whether an activity calls a task flow. If no rule follows a call, the view that called the flow is shown again. */
function isCall({ activities }: TaskFlowDefinition, from: string | null): boolean {
  return activities.get(from ?? '')?.type === 'task-flow-call'
}

/** Logs an outcome that leads nowhere. Without an outcome this is intended: it is how a method stays on the view. */
function reportLost(flow: TaskFlowId | null, from: string | null, outcome: string | null): void {
  if (outcome === null) return
  LogUtil.severe(`TAVOc: nothing follows the outcome "${outcome}" of ${locateActivity(flow, from ?? '')}`)
}

/** Ends a navigation without a new view. If the flow on screen has been left, the caller's view is shown again. */
async function stay(stack: TaskFlowStack, returned: boolean): Promise<NavigationResult> {
  await stack.popFlowsWithoutView()
  const { view } = stack.current
  return returned && view
    ? showAgain(view, DEFAULT_TRANSITION)
    : new NavigationResult(false, false, null, null, DEFAULT_TRANSITION, false)
}
