import { type Level, level } from '#el'
import { displayZovPage } from './display/index.ts'
import { processZovEvent } from './event/index.ts'
import { loadKalderResources } from './messages/index.ts'
import { restoreContext, tearDownContext } from './model/index.ts'
import { doNavigation } from './navigation/index.ts'
import type { ZovNode } from './node/index.ts'
import { logMessage } from './platform/log-message.ts'

/** Older public names that application scripts still use. Each logs what to use instead. */

const API = 'tavo.qv.api.zov'

const api = {
  renderNode: outdated(`${API}.renderNode`, 'node.renderNode', (node: ZovNode) => node.renderNode()),
  renderSubNodes: outdated(`${API}.renderSubNodes`, 'node.renderSubNodes', (node: ZovNode) =>
    node.renderSubNodes(),
  ),
}

const zov = {
  renderNode: outdated('zov.renderNode', `${API}.renderNode`, api.renderNode),
  renderSubNodes: outdated('zov.renderSubNodes', `${API}.renderSubNodes`, api.renderSubNodes),
  getNodeTypeHandler: outdated(
    'zov.getNodeTypeHandler',
    'Use getTypeHandler on the ZovTag or ZovNode instead',
    (node: ZovNode) => node.getTypeHandler(),
  ),
  restoreVariables: outdated(
    'zov.restoreVariables',
    'tavo.qv.internal.zov.restoreContext',
    (elements: JQuery) => elements.get().flatMap(restoreContext),
  ),
  cleanVariables: outdated('zov.cleanVariables', 'tavo.qv.internal.zov.tearDownContext', tearDownContext),
  displayZovPage: moved('displayZovPage', displayZovPage),
  doNavigation: moved('doNavigation', doNavigation),
  processZovEvent: moved('processZovEvent', processZovEvent),
  loadKalderResources: moved('loadKalderResources', loadKalderResources),
  /** Obsolete: the ids of rows no longer need it. */
  beginIterationContainer() {},
  endIterationContainer() {},
}

export const deprecatedNames = { [API]: api, zov }

/** Wraps a function of "zov" that has moved to another namespace. */
function moved<Args extends unknown[], Result>(name: string, run: (...args: Args) => Result) {
  return outdated(`zov.${name}`, `${API}.${name}`, run, level.WARNING)
}

function outdated<Args extends unknown[], Result>(
  name: string,
  replacement: string,
  run: (...args: Args) => Result,
  wanted: Level = level.SEVERE,
): (...args: Args) => Result {
  return (...args) => {
    logMessage(wanted, name.slice(name.lastIndexOf('.') + 1), 'MSG_DEPRECATED', name, replacement)
    return run(...args)
  }
}
