import type { NavigationResult } from './navigation-result.ts'

export interface InitialViewRequest {
  /** A page document or a task flow ("flows/order.xml#order"), relative to the "public_html" folder. */
  entryPoint: string
  /** Values for the input parameters of an entry task flow, by name. */
  inputParams?: Record<string, unknown>
}

export interface NavigationRequest {
  currentViewId: string | null | undefined
  outcome: string | null
}

/** Answers which view comes next. Callbacks get the request back, and never run before the call returns. */
export const NavigationHandler = {
  getInitialViewId<Request extends InitialViewRequest>(
    _request: Request,
    _success: (request: Request, result: NavigationResult) => void,
    _failed: (request: Request, message: string) => void,
  ): void {
    throw new Error('not built yet')
  },

  handleNavigation<Request extends NavigationRequest>(
    _request: Request,
    _success: (request: Request, result: NavigationResult) => void,
    _failed: (request: Request, message: string) => void,
  ): void {
    throw new Error('not built yet')
  },
}
