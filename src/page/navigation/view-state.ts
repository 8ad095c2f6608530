/** What a component has kept for a node of this view; it is there again when the user comes back. */
export function getClientState(_nodeId: string): any {
  throw new Error('not built yet')
}

export function setClientState(_nodeId: string, _record: unknown): void {
  throw new Error('not built yet')
}

/** What a component has kept for a node since the last navigation. */
export function getVolatileState(_nodeId: string): any {
  throw new Error('not built yet')
}

export function setVolatileState(_nodeId: string, _record: unknown): void {
  throw new Error('not built yet')
}
