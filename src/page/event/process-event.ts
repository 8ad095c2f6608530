import type { Promised } from '#base'
import type { ZovNode } from '../node/zov-node.ts'
import type { PageEvent } from './page-events.ts'

/**
 * Processes what the user did with a component: writes the changed attribute, runs the listener child tags of the
 * event type, then the listener attribute with the event. Resolves when all that is over, also where a part of it
 * failed; rejects when there is no page.
 */
export function processZovEvent(
  _node: ZovNode,
  _type: string,
  _attribute?: string | null,
  _newValue?: unknown,
  _event?: PageEvent | null,
): Promised<[], []> {
  throw new Error('not built yet')
}
