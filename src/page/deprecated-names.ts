import { type Level, level } from '#el'
import { displayZovPage } from './display/index.ts'
import { processZovEvent } from './event/index.ts'
import { loadKalderResources } from './messages/index.ts'
import { restoreContext, type StoredVariable, tearDownContext } from './model/index.ts'
import { doNavigation } from './navigation/index.ts'
import type { ZovNode } from './node/index.ts'
import { logMessage } from './platform/log-message.ts'

/** Older public names, which application scripts still use. Each says in the log what to use instead. */

const api = {
  renderNode: outdated('tavo.qv.api.zov.renderNode', 'node.renderNode', level.SEVERE, (node: ZovNode) =>
    node.renderNode(),
  ),
  renderSubNodes: outdated(
    'tavo.qv.api.zov.renderSubNodes',
    'node.renderSubNodes',
    level.SEVERE,
    (node: ZovNode) => node.renderSubNodes(),
  ),
}

const zov = {
  renderNode: outdated('zov.renderNode', 'tavo.qv.api.zov.renderNode', level.SEVERE, api.renderNode),
  renderSubNodes: outdated(
    'zov.renderSubNodes',
    'tavo.qv.api.zov.renderSubNodes',
    level.SEVERE,
    api.renderSubNodes,
  ),
  getNodeTypeHandler: outdated(
    'zov.getNodeTypeHandler',
    'Use getTypeHandler on the ZovTag or ZovNode instead',
    level.SEVERE,
    (node: ZovNode) => node.getTypeHandler(),
  ),
  restoreVariables: outdated(
    'zov.restoreVariables',
    'tavo.qv.internal.zov.restoreContext',
    level.SEVERE,
    (elements: JQuery) => elements.get().flatMap(restoreContext),
  ),
  cleanVariables: outdated(
    'zov.cleanVariables',
    'tavo.qv.internal.zov.tearDownContext',
    level.SEVERE,
    (variables: StoredVariable[]) => tearDownContext(variables),
  ),
  displayZovPage: outdated(
    'zov.displayZovPage',
    'tavo.qv.api.zov.displayZovPage',
    level.WARNING,
    displayZovPage,
  ),
  doNavigation: outdated('zov.doNavigation', 'tavo.qv.api.zov.doNavigation', level.WARNING, doNavigation),
  processZovEvent: outdated(
    'zov.processZovEvent',
    'tavo.qv.api.zov.processZovEvent',
    level.WARNING,
    processZovEvent,
  ),
  loadKalderResources: outdated(
    'zov.loadKalderResources',
    'tavo.qv.api.zov.loadKalderResources',
    level.WARNING,
    loadKalderResources,
  ),
  /** Ids of rows need no bracketing any more. */
  beginIterationContainer() {},
  endIterationContainer() {},
}

export const deprecatedNames = { 'tavo.qv.api.zov': api, zov }

function outdated<Args extends unknown[], Result>(
  name: string,
  replacement: string,
  wanted: Level,
  run: (...args: Args) => Result,
): (...args: Args) => Result {
  return (...args) => {
    logMessage(wanted, name.slice(name.lastIndexOf('.') + 1), 'MSG_DEPRECATED', name, replacement)
    return run(...args)
  }
}
