import { getTaskFlowStack } from './context.ts'
import { LogUtil, timed } from './log.ts'
import { logicalViewIdToActivityId } from './metadata/ids.ts'
import type { NavigationResult } from './navigation-result.ts'
import { findFirstView, type InitialViewRequest } from './routing/first-view.ts'
import { route } from './routing/route.ts'

export interface NavigationRequest {
  /** The view on screen. */
  currentViewId: string | null | undefined
  outcome: string | null
}

type Success<Request> = (request: Request, result: NavigationResult) => void
type Failed<Request> = (request: Request, message: string) => void

/** Determines which view comes next. The callbacks receive the request, and run after the call has returned. */
export const NavigationHandler = {
  getInitialViewId<Request extends InitialViewRequest>(
    request: Request,
    success: Success<Request>,
    failed: Failed<Request>,
  ): void {
    answer('getInitialViewId', findFirstView, request, success, failed)
  },

  handleNavigation<Request extends NavigationRequest>(
    request: Request,
    success: Success<Request>,
    failed: Failed<Request>,
  ): void {
    answer('handleNavigation', findNextView, request, success, failed)
  },
}

function answer<Request>(
  operation: string,
  find: (request: Request) => Promise<NavigationResult>,
  request: Request,
  success: Success<Request>,
  failed: Failed<Request>,
): void {
  const name = `NavigationHandler.${operation}`
  timed(name, () => find(request)).then(
    result => {
      const page = result.getVdlDocumentPath()
      LogUtil.fine(`TAVOc: executing ${name}() completed, isNewView=${result.isNewViewId()}, page=${page}`)
      success(request, result)
    },
    (error: Error) => {
      LogUtil.fine(`executing ${name}() failed`)
      failed(request, error.message)
    },
  )
}

async function findNextView({ currentViewId, outcome }: NavigationRequest): Promise<NavigationResult> {
  LogUtil.fine(
    `executing NavigationHandler.handleNavigation(), currentViewId=${currentViewId}, outcome=${outcome}`,
  )
  const flow = getTaskFlowStack().current.definition
  const from = logicalViewIdToActivityId(flow.id, currentViewId ?? '')
  return route({ from, outcome, next: null })
}
