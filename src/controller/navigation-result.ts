import { LogUtil } from './log.ts'

/** The result of a navigation request: what to show next. A result without a page changes nothing. */
export class NavigationResult {
  readonly #newView: boolean
  readonly #back: boolean
  readonly #viewId: string | null
  readonly #page: string | null
  readonly #transition: string
  readonly #featureExited: boolean

  constructor(
    isNewViewId: boolean,
    isBackNav: boolean,
    viewId: string | null,
    vdlDocPath: string | null,
    transitionType: string,
    featureExited: boolean,
  ) {
    this.#newView = isNewViewId
    this.#back = isBackNav
    this.#viewId = viewId
    this.#page = vdlDocPath
    this.#transition = transitionType
    this.#featureExited = featureExited
  }

  /** Whether the view is a new item of the view history. */
  isNewViewId(): boolean {
    return this.#newView
  }

  /** Whether the transition should run in reverse. */
  isBackNavigation(): boolean {
    return this.#back
  }

  getViewId(): string | null {
    return this.#viewId
  }

  /** The page document to show, relative to the feature's "public_html" folder. */
  getVdlDocumentPath(): string | null {
    return this.#page
  }

  getTransitionType(): string {
    return this.#transition
  }

  isFeatureExited(): boolean {
    return this.#featureExited
  }

  /** @deprecated Use {@link isFeatureExited}. */
  isTaskFlowExited(): boolean {
    LogUtil.warning(
      'function tavoc.NavigationResult.isTaskFlowExited() is deprecated, use tavoc.NavigationResult.isFeatureExited() instead.',
    )
    return this.isFeatureExited()
  }
}
