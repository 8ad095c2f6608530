import { getTaskFlowStack } from './context.ts'
import { LogUtil, timed } from './log.ts'
import { logicalViewIdToActivityId } from './metadata/ids.ts'
import type { NavigationResult } from './navigation-result.ts'
import { findFirstView } from './routing/first-view.ts'
import { route } from './routing/route.ts'

export interface InitialViewRequest {
  /** A page document or a task flow ("flows/order.xml#order"), relative to the "public_html" folder. */
  entryPoint: string
  /** Values for the input parameters of an entry task flow, by name. */
  inputParams?: Record<string, unknown>
}

export interface NavigationRequest {
  /** The view on screen. */
  currentViewId: string | null | undefined
  outcome: string | null
}

type Success<Request> = (request: Request, result: NavigationResult) => void
type Failed<Request> = (request: Request, message: string) => void

/** Answers which view comes next. The callbacks get the request back, and run after the call has returned. */
export const NavigationHandler = {
  getInitialViewId<Request extends InitialViewRequest>(
    request: Request,
    success: Success<Request>,
    failed: Failed<Request>,
  ): void {
    timed('NavigationHandler.getInitialViewId', () =>
      findFirstView(request.entryPoint, request.inputParams ?? {}),
    ).then(
      result => success(request, result),
      (error: Error) => failed(request, error.message),
    )
  },

  handleNavigation<Request extends NavigationRequest>(
    request: Request,
    success: Success<Request>,
    failed: Failed<Request>,
  ): void {
    timed('NavigationHandler.handleNavigation', () => findNextView(request)).then(
      result => success(request, result),
      (error: Error) => failed(request, error.message),
    )
  },
}

async function findNextView({ currentViewId, outcome }: NavigationRequest): Promise<NavigationResult> {
  LogUtil.fine(
    `executing NavigationHandler.handleNavigation(), currentViewId=${currentViewId}, outcome=${outcome}`,
  )
  const flow = getTaskFlowStack().current.definition
  const from = logicalViewIdToActivityId(flow.id, currentViewId ?? '')
  return route({ from, outcome, next: null })
}
