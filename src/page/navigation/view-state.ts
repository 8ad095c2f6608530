import { registerViewHistoryListener, type ViewHistoryItem } from '#controller'
import { getLocalValue, removeContextInstance, setContextInstance, setLocalValue } from '#el'
import { log } from '../platform/debug-log.ts'
import { modes } from '../platform/modes.ts'

/** What components have stored, by node id. */
type State = Record<string, unknown>

const createState = (): State => Object.create(null)

/** A parameter in the address makes the Java layer keep the bindings of each view separately, with its client state. */
const isRemote = Boolean(globalThis.location?.search.includes('useVorlanWay=true'))
const REMOTE_STATE = '#{bindings.zovInternalClientState}'

const clientStates = new WeakMap<ViewHistoryItem, State>()
let clientState: State | undefined
let volatileState: State | undefined

/** Returns what a component has stored for a node of this view. It is restored when the user returns to the view. */
export function getClientState(nodeId: string): any {
  return findState('Client', nodeId, getClientStateMap())[nodeId]
}

export function setClientState(nodeId: string, record: unknown): void {
  findState('Client', nodeId, getClientStateMap())[nodeId] = record
}

/** Returns what a component has stored for a node since the last navigation. */
export function getVolatileState(nodeId: string): any {
  return findState('Volatile', nodeId, getVolatileStateMap())[nodeId]
}

export function setVolatileState(nodeId: string, record: unknown): void {
  findState('Volatile', nodeId, getVolatileStateMap())[nodeId] = record
}

function findState(kind: 'Client' | 'Volatile', nodeId: string, state: State | undefined): State {
  if (nodeId === undefined || nodeId === null) {
    throw new Error(`${kind} state access requires an zovNodeId but was given: ${nodeId}`)
  }
  if (!state) throw new Error(`${kind} state access failed to establish a place for storage: ${state}`)
  return state
}

/** Returns all client state of this view, or `undefined` when no view is current. */
export function getClientStateMap(): State | undefined {
  // A preview has no view history.
  if (modes.dtmode || isRemote) clientState ??= createState()
  if (!isRemote) return clientState
  // Showing a page clears its bindings, and the state with them.
  if (!getLocalValue(REMOTE_STATE)) setLocalValue({ name: REMOTE_STATE, value: clientState }, null, null)
  return getLocalValue(REMOTE_STATE)
}

/** Returns everything that was stored since the last navigation, or `undefined` before the first. */
export function getVolatileStateMap(): State | undefined {
  if (modes.dtmode) volatileState ??= createState()
  return volatileState
}

/** Makes the client state of a view current and discards the volatile state. */
export function setQvContextInstance(item: ViewHistoryItem): void {
  volatileState = createState()
  clientState = clientStates.get(item) ?? createState()
  clientStates.set(item, clientState)
  if (!isRemote) return
  setContextInstance(item.zovPage, item.itemId, false, false, null, (_request, error) =>
    log.error(`Navigation failed: (qvContext set) ${error}`),
  )
}

/** Discards the state of a view that the user has left by going back. */
export function removeQvContextInstance(item: ViewHistoryItem): void {
  clientState = undefined
  if (!isRemote) return
  removeContextInstance(item.zovPage, item.itemId, null, (_request, error) =>
    log.error(`Navigation failed: (qvContext removal) ${error}`),
  )
}

registerViewHistoryListener({ setQvContextInstance, removeQvContextInstance })
