import { forgetTaskFlows, loadConfiguration } from './metadata/documents.ts'
import { TaskFlowStack } from './task-flow-stack.ts'
import type { ViewHistoryItem } from './view-history.ts'

let stack: TaskFlowStack | undefined
let finalized = false

/** The lifecycle of the controller in one web view. */
export const TavocContext = {
  /**
   * Enters the unbounded flow that the feature's configuration defines. Throws if the configuration cannot be read.
   * Only the first call has an effect.
   */
  initialize(success: () => void, failure: (message: string) => void): void {
    if (stack) return
    stack = new TaskFlowStack()
    stack.push(loadConfiguration(), null).then(success, (error: Error) => failure(error.message))
  },

  finalize(): void {
    finalized = true
  },

  /** Resets the controller, so that the next `initialize` has an effect again. */
  reinitialize(): void {
    stack = undefined
    finalized = false
    forgetTaskFlows()
  },
}

export const ViewHistory = {
  /** Returns the view on screen. Throws while the controller is not initialized, as in a preview. */
  peek(): ViewHistoryItem | undefined {
    return getTaskFlowStack().top?.view
  },
}

export function getTaskFlowStack(): TaskFlowStack {
  if (!stack) throw new Error('TAVOc: TavocContext is not initialized.')
  if (finalized) throw new Error('TAVOc: TavocContext has already been finalized.')
  return stack
}
