import $ from 'jquery'
import { level } from '#el'
import { logMessage, trace } from '../platform/log-message.ts'
import type { RootElement } from './type-handler.ts'
import type { ZovNode } from './zov-node.ts'

export const queues = {
  /** Whether the next rendering runs the queues when it is done. False within a rendering: the outermost one does. */
  mustProcessQueues: true,
}

const initQueue: RootElement[] = []
const postDisplayQueue: RootElement[] = []

/** Keeps a rendered root element until it is in the page, for its handler's `init`. */
export function queueForInit(root: RootElement): void {
  initQueue.push(root)
}

/** Keeps a rendered root element for its handler's `postDisplay`, which comes after every `init`. */
export function queueForPostDisplay(root: RootElement): void {
  postDisplayQueue.push(root)
}

export function processAndCleanInitQueue(): void {
  processQueue(initQueue, 'init', 'MSG_CANT_INIT_NODE')
}

export function processAndCleanPostDisplayQueue(): void {
  processQueue(postDisplayQueue, 'postDisplay', 'MSG_CANT_POSTDISPLAY_NODE')
}

/** One handler that fails keeps no other from its call. What is queued meanwhile gets its call too. */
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
