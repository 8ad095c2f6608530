import $ from 'jquery'
import { level } from '#el'
import { logMessage, trace } from '../platform/log-message.ts'
import type { RootElement } from './type-handler.ts'
import type { ZovNode } from './zov-node.ts'

export const queues = {
  /**
   * Whether the next rendering processes the queues at its end. False within a rendering: only the outermost does it.
   */
  mustProcessQueues: true,
}

const initQueue: RootElement[] = []
const postDisplayQueue: RootElement[] = []

/** Queues a rendered root element for its handler's `init`, which runs once the element is in the page. */
export function queueForInit(root: RootElement): void {
  initQueue.push(root)
}

/** Queues a rendered root element for its handler's `postDisplay`, which runs after every `init`. */
export function queueForPostDisplay(root: RootElement): void {
  postDisplayQueue.push(root)
}

export function processAndCleanInitQueue(): void {
  processQueue(initQueue, 'init', 'MSG_CANT_INIT_NODE')
}

export function processAndCleanPostDisplayQueue(): void {
  processQueue(postDisplayQueue, 'postDisplay', 'MSG_CANT_POSTDISPLAY_NODE')
}

/** Calls the handlers of all queued elements, including those queued meanwhile, even if one of them fails. */
function processQueue(queue: RootElement[], operation: 'init' | 'postDisplay', warning: string): void {
  for (const root of queue) {
    const node: ZovNode | undefined = $(root as HTMLElement).data('zovNode')
    const handler = node?.getTypeHandler()
    if (!node) continue
    if (!handler?.[operation]) {
      logMessage(level.WARNING, 'processQueue', warning, node.getId())
      continue
    }
    trace(operation, 'Invoking the ', operation, ' method on the type handler for node ', node.getId())
    try {
      handler[operation](root, node)
    } catch (error) {
      logMessage(level.SEVERE, operation, 'MSG_CREATE_FAILED', node.getTag().getPrefixedName(), error)
    }
  }
  queue.length = 0
}
