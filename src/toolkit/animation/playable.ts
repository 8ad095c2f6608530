import { type Callback, type CallbackPair, callBack } from '../core/callback.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import { KroTimer } from './timer.ts'

/** An object with a callback for its end. Animators also have callbacks for each start and the first `play`. */
type CallbackHolder = {
  [Event in ChainedEvent as `get${Event}`]?: () => CallbackPair
} & {
  [Event in ChainedEvent as `set${Event}`]?: (callback: Callback, obj?: unknown) => void
}

type ChainedEvent = 'OnInit' | 'OnStart' | 'OnEnd'

/**
 * Something that can be played, paused and stopped, and reports its end. The static methods add a callback to the
 * existing one of a playable or an animator, while `setOnEnd` replaces it.
 */
export class KroPlayable extends KroObj {
  declare Context: KroContext | undefined
  declare _onEnd: CallbackPair

  constructor(context?: KroContext) {
    super()
    if (new.target === KroPlayable) this.Init(context)
  }

  Init(context?: KroContext, ..._args: any[]): void {
    this.Context = context
    this._onEnd = [undefined, undefined]
  }

  getOnEnd(): CallbackPair {
    return this._onEnd
  }

  setOnEnd(callback: Callback | undefined, obj?: unknown): void {
    this._onEnd = [callback, obj]
  }

  play(): void {}

  stop(_jumpToEnd?: boolean): void {}

  pause(): void {}

  static appendOnEnd(holder: CallbackHolder | undefined, callback: Callback, obj?: unknown): void {
    chain(holder, 'OnEnd', [callback, obj], 'last')
  }

  static prependOnEnd(holder: CallbackHolder | undefined, callback: Callback, obj?: unknown): void {
    chain(holder, 'OnEnd', [callback, obj], 'first')
  }

  static appendOnStart(holder: CallbackHolder | undefined, callback: Callback, obj?: unknown): void {
    chain(holder, 'OnStart', [callback, obj], 'last')
  }

  static prependOnStart(holder: CallbackHolder | undefined, callback: Callback, obj?: unknown): void {
    chain(holder, 'OnStart', [callback, obj], 'first')
  }

  static appendOnInit(holder: CallbackHolder | undefined, callback: Callback, obj?: unknown): void {
    chain(holder, 'OnInit', [callback, obj], 'last')
  }

  static prependOnInit(holder: CallbackHolder | undefined, callback: Callback, obj?: unknown): void {
    chain(holder, 'OnInit', [callback, obj], 'first')
  }
}
KroObj.createSubclass(KroPlayable, KroObj, 'KroPlayable')

function chain(
  holder: CallbackHolder | undefined,
  event: ChainedEvent,
  added: CallbackPair,
  place: 'first' | 'last',
): void {
  const [callback, obj] = added
  if (!callback || !holder?.[`get${event}`] || !holder[`set${event}`]) return
  const present = holder[`get${event}`]!()
  if (!present?.[0]) {
    holder[`set${event}`]!(callback, obj)
    return
  }
  const [first, last] = place === 'first' ? [added, present] : [present, added]
  holder[`set${event}`]!(() => {
    callBack(first)
    callBack(last)
  })
}

type Playables = readonly (KroPlayable | null | undefined)[]

/** A playable that consists of others, given as a list or one by one. Anything else is skipped, but never ends. */
abstract class Composite extends KroPlayable {
  declare _playables: Playables
  declare _started: boolean

  override Init(context?: KroContext, ...playables: any[]): void {
    super.Init(context)
    this._playables = Array.isArray(playables[0]) ? playables[0] : playables
    this._started = false
  }

  getPlayables(): Playables {
    return this._playables
  }

  override play(): void {
    if (this._playables.length) this._playChildren()
    // An empty one also ends, but not before `play` has returned.
    else new KroTimer(this.Context, 0, this.DoEnd, this, 1).start()
  }

  abstract _playChildren(): void

  DoEnd(): void {
    callBack(this._onEnd)
  }
}

/** Plays all playables at the same time, and ends with the last one. */
export class KroParallelPlayable extends Composite {
  declare _runningCount: number

  constructor(context?: KroContext, ...playables: [Playables] | [...Playables]) {
    super()
    if (new.target === KroParallelPlayable) this.Init(context, ...playables)
  }

  override _playChildren(): void {
    this._runningCount = this._playables.length
    for (const playable of this._playables.filter(isPlayable)) {
      if (!this._started) KroPlayable.appendOnEnd(playable, this.OnPlayableEnd, this)
      playable.play()
    }
    this._started = true
  }

  override stop(jumpToEnd?: boolean): void {
    for (const playable of this._playables.filter(isPlayable)) playable.stop(jumpToEnd)
  }

  override pause(): void {
    for (const playable of this._playables.filter(isPlayable)) playable.pause()
  }

  OnPlayableEnd(): void {
    if (--this._runningCount < 1) this.DoEnd()
  }
}
KroObj.createSubclass(KroParallelPlayable, Composite, 'KroParallelPlayable')

/** Plays the playables one after another. */
export class KroSequentialPlayable extends Composite {
  declare _current: number

  constructor(context?: KroContext, ...playables: [Playables] | [...Playables]) {
    super()
    if (new.target === KroSequentialPlayable) this.Init(context, ...playables)
  }

  override Init(context?: KroContext, ...playables: any[]): void {
    super.Init(context, ...playables)
    this._current = 0
  }

  /** Plays the current playable: the first one, or the one that was paused. */
  override _playChildren(): void {
    if (!this._started) this._hookEnds()
    this._started = true
    this._currentPlayable()?.play()
  }

  /** The end of each playable starts the next one, which the loop then stops as well. */
  override stop(jumpToEnd?: boolean): void {
    for (const playable of this._playables.slice(this._current).filter(isPlayable)) playable.stop(jumpToEnd)
  }

  override pause(): void {
    this._currentPlayable()?.pause()
  }

  DoSequenceStep(): void {
    do this._current++
    while (this._current < this._playables.length && !this._currentPlayable())
    this._currentPlayable()?.play()
  }

  /** Resets the sequence, so that the next `play` starts with the first playable. */
  override DoEnd(): void {
    this._current = 0
    super.DoEnd()
  }

  _currentPlayable(): KroPlayable | undefined {
    const playable = this._playables[this._current]
    return isPlayable(playable) ? playable : undefined
  }

  _hookEnds(): void {
    const last = this._playables.length - 1
    this._playables.forEach((playable, index) => {
      if (!isPlayable(playable)) return
      KroPlayable.appendOnEnd(playable, index === last ? this.DoEnd : this.DoSequenceStep, this)
    })
  }
}
KroObj.createSubclass(KroSequentialPlayable, Composite, 'KroSequentialPlayable')

function isPlayable(entry: unknown): entry is KroPlayable {
  return entry instanceof KroPlayable
}
