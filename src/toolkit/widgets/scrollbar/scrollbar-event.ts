import { KroObj } from '../../core/obj.ts'
import { KroBaseComponentEvent } from '../../events/component-event.ts'
import type { KroScrollbar } from './scrollbar.ts'

type ScrollbarEventArgs = [
  type?: string,
  scrollbar?: KroScrollbar,
  startCoord?: number,
  endCoord?: number,
  movedDelta?: number,
  scaledDelta?: number,
]

/** Fired when the thumb of a scrollbar is moved or resized. Positions are relative to the start of the scroll area. */
export class KroScrollbarEvent extends KroBaseComponentEvent {
  static readonly SB_MOVE = 'scrollbarMove'
  static readonly SB_MOVE_COMPLETE = 'scrollbarMoveComplete'
  static readonly SB_RESIZE = 'scrollbarResize'
  static readonly SB_RESIZE_COMPLETE = 'scrollbarResizeComplete'

  declare _sb: KroScrollbar
  declare _startCoord: number
  declare _endCoord: number
  declare _delta: number | undefined
  declare _scaledDelta: number | undefined

  constructor(...args: ScrollbarEventArgs) {
    super()
    if (new.target === KroScrollbarEvent) this.Init(...args)
  }

  override Init(type?: string, ...args: any[]): void {
    const [sb, startCoord, endCoord, delta, scaledDelta] = args
    super.Init(type)
    this._sb = sb
    this._startCoord = startCoord
    this._endCoord = endCoord
    this._delta = delta
    this._scaledDelta = scaledDelta
  }

  getScrollbar(): KroScrollbar {
    return this._sb
  }

  getScrollbarId(): string | undefined {
    return this._sb.getId()
  }

  getStartCoord(): number {
    return this._startCoord
  }

  getEndCoord(): number {
    return this._endCoord
  }

  /** In pixels, since the last event. Undefined when the thumb was resized. */
  getMovedDelta(): number | undefined {
    return this._delta
  }

  /** As a part of the scroll area. */
  getScaledDelta(): number | undefined {
    return this._scaledDelta
  }
}
KroObj.createSubclass(KroScrollbarEvent, KroBaseComponentEvent, 'KroScrollbarEvent')
