import type { Callbacks } from './callbacks.ts'
import { whenAnswered } from './channel.ts'
import { context } from './context.ts'
import { type ChannelRequest, MODEL } from './protocol.ts'

type Arguments = [
  classname: string,
  method: string,
  ...params: unknown[],
  success: Callbacks<ChannelRequest>,
  failed: Callbacks<ChannelRequest>,
]

/** Calls a static method of the Java layer. The arguments are its class and name, its parameters, and the callbacks. */
export function invokeMethod(...[classname, method, ...rest]: Arguments): void {
  const [success, failed] = rest.splice(-2) as [Callbacks, Callbacks]
  context.invokeJavaMethod({ classname, method, params: rest }, success, failed)
}

/** Calls a method of the model. `hear` is called with the outcome, as described for {@link whenAnswered}. */
export function askModel(
  method: string,
  params: unknown[],
  hear: (answer: unknown) => void,
  success: Callbacks<ChannelRequest>,
  failed: Callbacks<ChannelRequest>,
): void {
  const request = { classname: MODEL, method, params }
  whenAnswered(request, hear)
  context.invokeJavaMethod(request, success, failed)
}

/** Calls the method that a method expression names. */
export function invoke(
  expression: string,
  params: readonly unknown[],
  returnType: string | null,
  types: readonly string[],
  success: Callbacks<ChannelRequest>,
  failed: Callbacks<ChannelRequest>,
): void {
  invokeMethod(MODEL, 'evaluateMethodExpression', expression, params, returnType, types, success, failed)
}
