export type Callback<Args extends unknown[] = []> = (this: any, ...args: Args) => void

/** A function and the object that it is called on. Either may be missing. */
export type CallbackPair<Args extends unknown[] = []> = [callback: Callback<Args> | undefined, obj: unknown]

export function callBack<Args extends unknown[]>([callback, obj]: CallbackPair<Args>, ...args: Args): void {
  callback?.apply(obj, args)
}
