import { getTaskFlowStack } from '../context.ts'
import { LogUtil } from '../log.ts'
import { DEFAULT_TRANSITION } from '../metadata/control-flow-rule.ts'
import { getTaskFlowDefinition, isTaskFlowDocument } from '../metadata/documents.ts'
import { getLogicalViewId, TaskFlowId } from '../metadata/ids.ts'
import { NavigationResult } from '../navigation-result.ts'
import type { TaskFlowStack } from '../task-flow-stack.ts'
import { ViewHistoryItem } from '../view-history.ts'
import { route } from './route.ts'
import { enterTaskFlow } from './task-flow-call.ts'

export interface InitialViewRequest {
  /** A page document or a task flow ("flows/order.xml#order"), relative to the "public_html" folder. */
  entryPoint: string
  /** Values for the input parameters of an entry task flow, by name. */
  inputParams?: Record<string, unknown> | null
}

/** Finds the view with which a feature begins: the first one of a task flow, or a page. */
export async function findFirstView(request: InitialViewRequest): Promise<NavigationResult> {
  const { entryPoint, inputParams } = request
  const stack = getTaskFlowStack()
  if (!isTaskFlowDocument(entryPoint)) return showFirstPage(stack, entryPoint)

  const id = TaskFlowId.parse(entryPoint)
  if (!id) throw new Error(`unable to parse TaskFlowId:${entryPoint}`)
  const inputs = new Map(Object.entries(inputParams ?? {}))
  const next = await enterTaskFlow(stack, getTaskFlowDefinition(id), inputs, null)
  return route({ from: null, outcome: null, next })
}

/** Shows the first page. If it is not a view of the unbounded flow, its path is also its view id. */
function showFirstPage(stack: TaskFlowStack, page: string): NavigationResult {
  const flow = stack.current
  if (flow.definition.id) throw new Error('unbounded task flow is not current')
  const path = page.startsWith('/') ? page : `/${page}`
  const activities = [...flow.definition.activities.values()]
  const activity = activities.find(each => each.type === 'view' && each.page === path)
  const view = activity
    ? new ViewHistoryItem(getLogicalViewId(null, activity.id), path, DEFAULT_TRANSITION)
    : new ViewHistoryItem(page, page, DEFAULT_TRANSITION)
  LogUtil.info(
    `displaying initial ${activity ? 'unbounded view activity' : 'ZOV page'}, page=${view.zovPage}`,
  )
  flow.pushView(view)
  return new NavigationResult(true, false, view.viewId, view.zovPage, '', false)
}
