import type { ManagedBeanDefinition } from '#el'
import { beginPageFlow, popPageFlowScope, pushPageFlowScope, setBeanDefinitions } from './expressions.ts'
import { LogUtil } from './log.ts'
import type { TaskFlowCallActivity, TaskFlowDefinition } from './metadata/task-flow.ts'
import { dropView, selectView, type ViewHistoryItem } from './view-history.ts'

/** The flows that have been entered and not yet left: the unbounded flow first, the running one on top. */
export class TaskFlowStack {
  readonly #entries: TaskFlowStackEntry[] = []

  get top(): TaskFlowStackEntry | undefined {
    return this.#entries.at(-1)
  }

  /** The running flow. */
  get current(): TaskFlowStackEntry {
    if (!this.top) throw new Error('TAVOc: failed to find task flow definition')
    return this.top
  }

  /** Whether a flow below the running one has a view to go back to. */
  get hasCallingView(): boolean {
    return this.#entries.slice(0, -1).some(entry => entry.view)
  }

  /** Enters a flow, with a page-flow scope of its own. */
  async push(definition: TaskFlowDefinition, callActivity: TaskFlowCallActivity | null): Promise<void> {
    const entry = new TaskFlowStackEntry(definition, callActivity)
    const enter = () => this.#entries.push(entry)
    if (this.#entries.some(({ view }) => view)) {
      // Separate requests, so that the page on screen keeps its beans if the first one is not confirmed.
      await pushPageFlowScope()
      enter()
      await this.#updateBeanDefinitions()
    } else await beginPageFlow(findBeans([...this.#entries, entry]), enter)
    LogUtil.fine(`TAVOc: pushed task flow, ${entry}`)
  }

  /** Leaves the running flow and discards its views. */
  async pop(): Promise<void> {
    await popPageFlowScope()
    const entry = this.#entries.pop()
    await this.#updateBeanDefinitions()
    LogUtil.fine(`TAVOc: popped task flow, ${entry}`)
    while (entry?.view) entry.popView()
  }

  /** Leaves called flows without a view, because the flow of the view on screen has to handle the next outcome. */
  async popFlowsWithoutView(): Promise<void> {
    while (this.current.callActivity && !this.current.view) await this.pop()
  }

  async #updateBeanDefinitions(): Promise<void> {
    try {
      await setBeanDefinitions(findBeans(this.#entries))
    } catch (error) {
      // The error handlers have already told the user.
      LogUtil.severe('Failed to set managed bean definitions.')
      throw error
    }
  }
}

/** Returns the beans that apply: those of the running flow, and the application-scoped ones of the unbounded flow. */
function findBeans(entries: readonly TaskFlowStackEntry[]): ManagedBeanDefinition[] {
  const [unbounded = [], ...called] = entries.map(entry => entry.definition.beanDefinitions)
  const running = called.at(-1)
  return running ? [...unbounded.filter(bean => bean.scope === 'application'), ...running] : unbounded
}

let entered = 0

/** One run of a task flow, with the views that it has shown. */
export class TaskFlowStackEntry {
  readonly definition: TaskFlowDefinition
  /** Null when there is no caller to return to. */
  readonly callActivity: TaskFlowCallActivity | null
  readonly #instanceId = entered++
  readonly #views: ViewHistoryItem[] = []
  /** The view that was left last. */
  #left: ViewHistoryItem | undefined

  constructor(definition: TaskFlowDefinition, callActivity: TaskFlowCallActivity | null) {
    this.definition = definition
    this.callActivity = callActivity
  }

  /** The view that the flow shows, or the last one that it showed before it called another flow. */
  get view(): ViewHistoryItem | undefined {
    return this.#views.at(-1)
  }

  get viewCount(): number {
    return this.#views.length
  }

  pushView(view: ViewHistoryItem): void {
    this.#views.push(view)
    selectView(view, true)
  }

  popView(): void {
    this.#left = this.#views.pop()
    if (this.#left) dropView(this.#left)
  }

  /** Restores the view that was left last, with its state. Returns false for any other view. */
  restoreView(view: ViewHistoryItem): boolean {
    if (view !== this.#left) return false
    this.pushView(view)
    return true
  }

  toString(): string {
    return `taskFlowId=${this.definition.id}, instanceId=${this.#instanceId}`
  }
}
