import { getTaskFlowStack } from '../context.ts'
import { NavigationResult } from '../navigation-result.ts'
import type { TaskFlowStack } from '../task-flow-stack.ts'
import type { ViewHistoryItem } from '../view-history.ts'
import { showAgain } from './show-view.ts'

export function isBackOutcome(outcome: string | null): boolean {
  // The second is what older applications say.
  return outcome === '__back' || outcome === '_BACK_BUTTON:'
}

/** Returns to the view before this one; from the first view of a called flow, to the view that it was called from. */
export async function goBack(stack: TaskFlowStack): Promise<NavigationResult> {
  if (!stack.current.view?.backNavigationValid) throw new Error(NOT_VALID)
  return leaveView(stack)
}

/**
 * Gives up a view that could not be shown, also one that the user could not go back from. He is at the one that he has
 * left for it, or, when that went with its flow, at the one before.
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
