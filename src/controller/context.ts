import { forgetTaskFlows, loadConfiguration } from './metadata/documents.ts'
import { TaskFlowStack } from './task-flow-stack.ts'
import type { ViewHistoryItem } from './view-history.ts'

let stack: TaskFlowStack | undefined
let finalized = false

/** The controller's life in one web view. */
export const TavocContext = {
  /**
   * Enters the unbounded flow that the feature's configuration describes. Only the first call acts, and throws when
   * the configuration cannot be read.
   */
  initialize(success: () => void, failure: (message: string) => void): void {
    if (stack) return
    stack = new TaskFlowStack()
    stack.push(loadConfiguration(), null).then(success, (error: Error) => failure(error.message))
  },

  finalize(): void {
    finalized = true
  },

  /** Back to the beginning: the next `initialize` acts again. */
  reinitialize(): void {
    stack = undefined
    finalized = false
    forgetTaskFlows()
  },
}

export const ViewHistory = {
  /** The view on screen. Throws while the controller is not initialized, as in a preview. */
  peek(): ViewHistoryItem | undefined {
    return getTaskFlowStack().top?.view
  },
}

export function getTaskFlowStack(): TaskFlowStack {
  if (!stack) throw new Error('TAVOc: TavocContext is not initialized.')
  if (finalized) throw new Error('TAVOc: TavocContext has already been finalized.')
  return stack
}
