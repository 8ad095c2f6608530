import type { NavigationResult } from '../navigation-result.ts'
import type { TaskFlowStack } from '../task-flow-stack.ts'
import { showAgain } from './show-view.ts'

export function isBackOutcome(outcome: string | null): boolean {
  // The second is what older applications say.
  return outcome === '__back' || outcome === '_BACK_BUTTON:'
}

/** Returns to the view before this one; from the first view of a called flow, to the view that it was called from. */
export async function goBack(stack: TaskFlowStack): Promise<NavigationResult> {
  const flow = stack.current
  const { view, viewCount } = flow
  if (!view?.backNavigationValid || (viewCount === 1 && !stack.hasCallingView)) {
    throw new Error('back navigation is not valid from the current view')
  }
  if (viewCount > 1) flow.popView()
  else {
    await stack.pop()
    await stack.popFlowsWithoutView()
  }
  return showAgain(stack.current.view!, view.transitionType, true)
}
