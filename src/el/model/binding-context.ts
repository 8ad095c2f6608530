import type { Callbacks } from './protocol.ts'

/** Makes a page's binding context current in the Java layer; the empty name clears the cached bindings first. */
export function setContext(_name: string | null | undefined, _success: Callbacks, _failed: Callbacks): void {
  throw new Error('not built yet')
}

export function clearAndSetContext(
  _name: string | null | undefined,
  _success: Callbacks,
  _failed: Callbacks,
): void {
  throw new Error('not built yet')
}

export function resetContext(_success: Callbacks, _failed: Callbacks): void {
  throw new Error('not built yet')
}

/** Makes one instance of a page definition current, here with the bindings that were cached for it before. */
export function setContextInstance(
  _pageDef: string | null | undefined,
  _instanceId: string | number,
  _resetState: boolean,
  _reSync: boolean,
  _success: Callbacks,
  _failed: Callbacks,
): void {
  throw new Error('not built yet')
}

export function removeContextInstance(
  _pageDef: string | null | undefined,
  _instanceId: string | number,
  _success: Callbacks,
  _failed: Callbacks,
): void {
  throw new Error('not built yet')
}

export function getContextId(_success: Callbacks, _failed: Callbacks): void {
  throw new Error('not built yet')
}

export function getContextPageDef(_success: Callbacks, _failed: Callbacks): void {
  throw new Error('not built yet')
}

export function getContextInstanceId(_success: Callbacks, _failed: Callbacks): void {
  throw new Error('not built yet')
}

export function pushPageFlowScope(_success: Callbacks, _failed: Callbacks): void {
  throw new Error('not built yet')
}

export function popPageFlowScope(_success: Callbacks, _failed: Callbacks): void {
  throw new Error('not built yet')
}
