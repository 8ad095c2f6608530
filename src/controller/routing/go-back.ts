import { getTaskFlowStack } from '../context.ts'
import { NavigationResult } from '../navigation-result.ts'
import type { TaskFlowStack } from '../task-flow-stack.ts'
import type { ViewHistoryItem } from '../view-history.ts'
import { showAgain } from './show-view.ts'

export function isBackOutcome(outcome: string | null | undefined): boolean {
  // The second one is used by older applications.
  return outcome === '__back' || outcome === '_BACK_BUTTON:'
}

/** Goes back to the previous view or, from the first view of a called flow, to the view from which it was called. */
export async function goBack(stack: TaskFlowStack): Promise<NavigationResult> {
  if (!stack.current.view?.backNavigationValid) throw new Error(NOT_VALID)
  return leaveView(stack)
}

/**
 * Leaves a view that could not be shown. The user returns to `left`, the view they came from, even if they went back
 * from it. If it was removed with its flow, they return to the view before the failed one.
 */
export async function giveUpView(left: ViewHistoryItem | undefined): Promise<NavigationResult> {
  const stack = getTaskFlowStack()
  if (!left || !stack.current.restoreView(left)) return leaveView(stack)
  return new NavigationResult(true, false, left.viewId, left.zovPage, left.transitionType, false)
}

const NOT_VALID = 'back navigation is not valid from the current view'

async function leaveView(stack: TaskFlowStack): Promise<NavigationResult> {
  const flow = stack.current
  const { view, viewCount } = flow
  if (!view || (viewCount === 1 && !stack.hasCallingView)) throw new Error(NOT_VALID)
  if (viewCount > 1) flow.popView()
  else {
    await stack.pop()
    await stack.popFlowsWithoutView()
  }
  return showAgain(stack.current.view!, view.transitionType, true)
}
