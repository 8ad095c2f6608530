import { getLogicalViewId, locateActivity } from '../metadata/ids.ts'
import type { ViewActivity } from '../metadata/task-flow.ts'
import { NavigationResult } from '../navigation-result.ts'
import type { TaskFlowStackEntry } from '../task-flow-stack.ts'
import { selectView, ViewHistoryItem } from '../view-history.ts'

export function showNew(
  flow: TaskFlowStackEntry,
  { id, page }: ViewActivity,
  transition: string,
  backNavigationValid: boolean,
): NavigationResult {
  const flowId = flow.definition.id
  if (page === null) throw new Error(`TAVOc: view without a page: ${locateActivity(flowId, id)}`)
  const viewId = getLogicalViewId(flowId, id)
  flow.pushView(new ViewHistoryItem(viewId, page, transition, backNavigationValid))
  return new NavigationResult(true, false, viewId, page, transition, false)
}

/** Shows a view that is still in the history, in the state in which the user left it. */
export function showAgain(view: ViewHistoryItem, transition: string, isBack = false): NavigationResult {
  selectView(view, false)
  return new NavigationResult(false, isBack, view.viewId, view.zovPage, transition, false)
}
