import type { ViewHistoryItem } from './view-history.ts'

/** The controller's life in one web view. */
export const TavocContext = {
  /**
   * Reads the feature's configuration. Only the first call acts; a configuration that cannot be read is thrown.
   */
  initialize(_success: () => void, _failure: (message: string) => void): void {
    throw new Error('not built yet')
  },

  finalize(): void {
    throw new Error('not built yet')
  },

  /** Back to the beginning: the next `initialize` acts again. */
  reinitialize(): void {
    throw new Error('not built yet')
  },
}

export const ViewHistory = {
  /** The view on screen. Throws while the controller is not initialized, as in a preview. */
  peek(): ViewHistoryItem | undefined {
    throw new Error('not built yet')
  },
}
