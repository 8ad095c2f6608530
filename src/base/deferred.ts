type Args = unknown[]
type State = 'pending' | 'resolved' | 'rejected'

/** The read-only side of a {@link Deferred}. Callbacks run synchronously. One that throws does not stop the others. */
export interface Promised<Done extends Args = any[], Fail extends Args = any[]> extends PromiseLike<Done[0]> {
  state(): State
  done(callback: (...args: Done) => void): this
  fail(callback: (...args: Fail) => void): this
  always(callback: (...args: Done | Fail) => void): this
}

/**
 * A result that arrives later. Unlike a native promise, it passes several values and runs its callbacks within
 * `resolve` and `reject`, so that everything that follows a page event runs before the next event.
 */
export class Deferred<Done extends Args = any[], Fail extends Args = any[]> implements Promised<Done, Fail> {
  #state: State = 'pending'
  #args: Args = []
  #callbacks: { on: State | 'settled'; run: (...args: any[]) => void }[] = []

  state(): State {
    return this.#state
  }

  resolve(...args: Done): this {
    return this.#settle('resolved', args)
  }

  reject(...args: Fail): this {
    return this.#settle('rejected', args)
  }

  done(callback: (...args: Done) => void): this {
    return this.#listen('resolved', callback)
  }

  fail(callback: (...args: Fail) => void): this {
    return this.#listen('rejected', callback)
  }

  always(callback: (...args: Done | Fail) => void): this {
    return this.#listen('settled', callback)
  }

  /** Returns this object without the methods that settle it. */
  promise(): Promised<Done, Fail> {
    return this
  }

  /** Makes the object awaitable. `await` returns the first value. */
  // biome-ignore lint/suspicious/noThenProperty: being awaitable is the point
  then<A = Done[0], B = never>(
    onDone?: ((value: Done[0]) => A | PromiseLike<A>) | null,
    onFail?: ((reason: unknown) => B | PromiseLike<B>) | null,
  ): Promise<A | B> {
    return new Promise<Done[0]>((resolve, reject) => {
      this.done((...args) => resolve(args[0]))
      this.fail((...args) => reject(args[0]))
    }).then(onDone, onFail)
  }

  #listen(on: State | 'settled', run: (...args: any[]) => void): this {
    if (this.#state === 'pending') this.#callbacks.push({ on, run })
    else if (on === 'settled' || on === this.#state) guarded(run, this.#args)
    return this
  }

  #settle(state: State, args: Args): this {
    if (this.#state !== 'pending') return this
    this.#state = state
    this.#args = args
    const callbacks = this.#callbacks
    this.#callbacks = []
    for (const { on, run } of callbacks) {
      if (on === 'settled' || on === state) guarded(run, args)
    }
    return this
  }
}

function guarded(run: (...args: any[]) => void, args: Args): void {
  try {
    run(...args)
  } catch (error) {
    console.error(error)
  }
}

/** Whether a value is a promise: a {@link Deferred}, a jQuery promise or a native one. */
export function isPromise(value: unknown): value is PromiseLike<unknown> {
  return typeof (value as PromiseLike<unknown> | null | undefined)?.then === 'function'
}

/** Adds callbacks to any kind of promise. Those of a {@link Deferred} run synchronously. */
export function settled(
  promise: PromiseLike<unknown>,
  done: (...args: any[]) => void,
  fail: (...args: any[]) => void,
): void {
  const own = promise as Promised
  if (typeof own.done === 'function' && typeof own.fail === 'function') {
    own.done(done)
    own.fail(fail)
  } else promise.then(done, fail)
}

/**
 * Resolves with the first value of each item when all have resolved, and rejects with the first rejection. Items that
 * are not promises count as resolved.
 */
export function join(items: readonly unknown[]): Promised<[unknown[]]> {
  const joined = new Deferred<[unknown[]]>()
  const values: unknown[] = [...items]
  let open = 1
  const close = () => {
    if (--open === 0) joined.resolve(values)
  }
  items.forEach((item, index) => {
    if (!isPromise(item)) return
    open++
    settled(
      item,
      value => {
        values[index] = value
        close()
      },
      joined.reject.bind(joined),
    )
  })
  close()
  return joined
}
