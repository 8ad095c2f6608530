import { NavigationResult } from '../navigation-result.ts'
import type { TaskFlowStackEntry } from '../task-flow-stack.ts'
import { selectView, type ViewHistoryItem } from '../view-history.ts'

export function showNew(flow: TaskFlowStackEntry, view: ViewHistoryItem): NavigationResult {
  flow.pushView(view)
  return new NavigationResult(true, false, view.viewId, view.zovPage, view.transitionType, false)
}

/** Shows a view that the history still holds, in the state in which it was left. */
export function showAgain(view: ViewHistoryItem, transition: string, isBack = false): NavigationResult {
  selectView(view, false)
  return new NavigationResult(false, isBack, view.viewId, view.zovPage, transition, false)
}
