import type { Callback } from '../core/callback.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { PlatformTimer } from '../display/factory.ts'

type TimerArgs = [
  context?: KroContext,
  interval?: number,
  callback?: Callback,
  callbackObj?: unknown,
  repeatCount?: number,
]

/** Calls a function at an interval in milliseconds, until it is stopped or has run `repeatCount` times. */
export class KroTimer extends KroObj {
  declare _impl: PlatformTimer | undefined
  declare _interval: number
  declare _callback: Callback | undefined
  declare _callbackObj: unknown
  declare _repeatCount: number
  declare _running: boolean
  declare _iterations: number

  constructor(...args: TimerArgs) {
    super()
    if (new.target === KroTimer) this.Init(...args)
  }

  Init(...[context, interval = 0, callback, callbackObj, repeatCount = 0]: TimerArgs): void {
    this._impl ??= context?.getImplFactory().newTimer()
    this._interval = interval
    this._callback = callback
    this._callbackObj = callbackObj
    this._repeatCount = repeatCount
    this._running = false
    this._iterations = 0
  }

  start(): void {
    if (this._running) return
    this._running = true
    this._impl?.startTimer(this._interval, this.HandleTimer, this)
  }

  stop(): void {
    if (!this._running) return
    this._running = false
    this._impl?.stopTimer()
  }

  /** Stops the timer and resets the number of ticks, which `stop` alone does not. */
  reset(): void {
    this.stop()
    this._iterations = 0
  }

  isRunning(): boolean {
    return this._running
  }

  getInterval(): number {
    return this._interval
  }

  setInterval(interval: number): void {
    const running = this._running
    this.stop()
    this._interval = Math.max(0, interval)
    if (running) this.start()
  }

  HandleTimer(): void {
    if (!this._callback) return
    try {
      this._callback.call(this._callbackObj)
    } finally {
      if (this._repeatCount && ++this._iterations >= this._repeatCount) this.stop()
    }
  }
}
KroObj.createSubclass(KroTimer, KroObj, 'KroTimer')
