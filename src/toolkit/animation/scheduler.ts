import { type Callback, type CallbackPair, callBack } from '../core/callback.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import { type Easing, KroEasing } from './easing.ts'
import { KroTimer } from './timer.ts'

/** More parts than any sequence of animations has. */
const MOST_PARTS = 100

/** Runs all animations of a context with a single timer, and with the same time for all of them in each tick. */
export class KroScheduler extends KroObj {
  declare _context: KroContext | undefined
  declare _wasOnPage: boolean
  declare _timer: KroTimer
  declare _items: Set<KroScheduled>
  declare _running: boolean

  constructor(context?: KroContext) {
    super()
    if (new.target === KroScheduler) this.Init(context)
  }

  Init(context?: KroContext): void {
    this._context = context
    this._wasOnPage = false
    this._timer = new KroTimer(context, 1000 / 30, this.HandleTimer, this)
    this._items = new Set()
    this._running = false
  }

  getInterval(): number {
    return this._timer.getInterval()
  }

  setInterval(milliseconds: number): void {
    this.pause()
    this._timer.setInterval(milliseconds)
    this.play()
  }

  addScheduled(item: KroScheduled): void {
    this._items.add(item)
    this.play()
  }

  removeScheduled(item: KroScheduled): void {
    this._items.delete(item)
  }

  /** Resumes all items, even those that were paused one by one. */
  play(): void {
    if (this._running) return
    this._running = true
    for (const item of this._items) item.play()
    this._timer.start()
  }

  pause(): void {
    if (!this._running) return
    this._running = false
    this._timer.stop()
    for (const item of this._items) item.pause()
  }

  /** Items that callbacks add during a tick are still processed in it. Items that they remove are not. */
  HandleTimer(): void {
    // Unlike the time of day, it never goes back when the phone corrects its clock.
    const now = performance.now()
    if (this._hasLeftPage() || isLessMotionWanted()) this._endAll()
    else for (const item of this._items) item.processTime(now)
    if (!this._items.size) this.pause()
  }

  _hasLeftPage(): boolean {
    const isOnPage = !!this._context?._root?.isConnected
    this._wasOnPage ||= isOnPage
    return this._wasOnPage && !isOnPage
  }

  /**
   * Ends all items, so that their callbacks are called. These may start the next part of a sequence, which has to end
   * too. Items that always restart themselves, such as a pulse, are finally paused.
   */
  _endAll(): void {
    for (let part = 0; part < MOST_PARTS && this._items.size; part++) {
      for (const item of [...this._items]) item.stop(true)
    }
    this.pause()
  }
}
KroObj.createSubclass(KroScheduler, KroObj, 'KroScheduler')

/** Returns the setting of the system, or false without a page. */
function isLessMotionWanted(): boolean {
  return globalThis.matchMedia?.('(prefers-reduced-motion: reduce)').matches ?? false
}

type State = 'new' | 'ready' | 'started'

/** Something that runs over a delay and a duration, both in seconds. */
export class KroScheduled extends KroObj {
  declare _scheduler: KroScheduler
  declare _duration: number
  declare _delay: number
  declare _easing: Easing
  declare _running: boolean
  declare _state: State
  declare _startTime: number
  /** From 0 to 1, over delay and duration together. */
  declare _progress: number
  declare _onInit: CallbackPair
  declare _onStart: CallbackPair
  declare _onEnd: CallbackPair
  declare _onStep: CallbackPair<[progress: number]>

  constructor(
    context?: KroContext,
    scheduler?: KroScheduler,
    duration?: number,
    delay?: number,
    easing?: Easing,
  ) {
    super()
    if (new.target === KroScheduled) this.Init(context, scheduler, duration, delay, easing)
  }

  Init(_context?: KroContext, scheduler?: any, duration?: number, delay?: number, easing?: any): void {
    this._scheduler = scheduler
    this.setDuration(duration)
    this.setDelay(delay)
    this.setEasing(easing)
    this._running = false
    this._state = 'new'
    this._progress = 0
    this.setOnInit(undefined)
    this.setOnStart(undefined)
    this.setOnEnd(undefined)
    this.setOnStep(undefined)
  }

  getDuration(): number {
    return this._duration
  }

  setDuration(seconds: number | undefined): void {
    this._duration = seconds || 0.5
  }

  getDelay(): number {
    return this._delay
  }

  setDelay(seconds: number | undefined): void {
    this._delay = seconds || 0
  }

  getEasing(): Easing {
    return this._easing
  }

  setEasing(easing: Easing | undefined): void {
    this._easing = easing ?? KroEasing.cubicInOut
  }

  getOnInit(): CallbackPair {
    return this._onInit
  }

  setOnInit(callback: Callback | undefined, obj?: unknown): void {
    this._onInit = [callback, obj]
  }

  getOnStart(): CallbackPair {
    return this._onStart
  }

  setOnStart(callback: Callback | undefined, obj?: unknown): void {
    this._onStart = [callback, obj]
  }

  getOnEnd(): CallbackPair {
    return this._onEnd
  }

  setOnEnd(callback: Callback | undefined, obj?: unknown): void {
    this._onEnd = [callback, obj]
  }

  getOnStep(): CallbackPair<[progress: number]> {
    return this._onStep
  }

  setOnStep(callback: Callback<[progress: number]> | undefined, obj?: unknown): void {
    this._onStep = [callback, obj]
  }

  isRunning(): boolean {
    return this._running
  }

  /** Starts from the beginning, or continues after `pause`. */
  play(): void {
    if (this._running) return
    this._running = true
    if (this._state === 'new') {
      callBack(this._onInit)
      this.Initialize()
      this._state = 'ready'
    }
    if (this._state === 'ready') {
      this._startTime = performance.now()
      this._progress = 0
      this._state = 'started'
      this.Start()
      callBack(this._onStart)
    } else this._startTime = performance.now() - this._progress * this._totalTime()
    if (this._running) this._scheduler.addScheduled(this)
  }

  pause(): void {
    this._running = false
  }

  /** Ends immediately, with the current or the final values. A paused item does not report its end. */
  stop(jumpToEnd?: boolean): void {
    this._scheduler.removeScheduled(this)
    if (jumpToEnd) this._step(1)
    this._end()
  }

  /** Makes the next `play` initialise the item again, like the first one. */
  reset(): void {
    this._state = 'new'
  }

  processTime(now: number): void {
    if (!this._running) return
    // An item that a callback has started during this tick begins after `now`.
    const elapsed = Math.max(0, now - this._startTime)
    const total = this._totalTime()
    const progress = total > 0 ? Math.min(1, elapsed / total) : 1
    try {
      this._step(progress)
    } catch (error) {
      // Otherwise it would throw at every tick, and keep the items after it from being processed.
      this.stop()
      throw error
    }
    if (progress === 1) this._end()
  }

  /** Hooks for subclasses: before the first start, at each start, at each step after the delay, and at each end. */
  Initialize(): void {}
  Start(): void {}
  Step(_progress: number): void {}
  End(): void {}

  _totalTime(): number {
    return 1000 * (this._delay + this._duration)
  }

  _step(progress: number): void {
    this._progress = progress
    const delayShare = this._delay > 0 ? this._delay / (this._delay + this._duration) : 0
    if (progress < delayShare) return
    const eased = this._easing((progress - delayShare) / (1 - delayShare))
    this.Step(eased)
    callBack(this._onStep, eased)
  }

  /** Removes the item from the scheduler before the callback, which may play it again. */
  _end(): void {
    if (!this._running) return
    this._running = false
    this._scheduler.removeScheduled(this)
    this._progress = 1
    this.End()
    this._state = 'ready'
    callBack(this._onEnd)
  }
}
KroObj.createSubclass(KroScheduled, KroObj, 'KroScheduled')
