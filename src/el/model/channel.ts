import type { Callbacks } from './protocol.ts'

/** Whether the native container offers the message channel to the Java layer. */
export function isJavaAvailable(): boolean {
  const { container } = globalThis as any
  return Boolean(container?.internal?.device?.integration?.vmchannel)
}

/** Calls a static method of the Java layer: its class, its name, its parameters, then the callbacks. */
export function invokeMethod(
  ..._args: [classname: string, method: string, ...params: unknown[], success: Callbacks, failed: Callbacks]
): void {
  throw new Error('not built yet')
}
