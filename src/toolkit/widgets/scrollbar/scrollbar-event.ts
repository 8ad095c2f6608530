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

/** The thumb of a scrollbar was moved or resized. Places count from the start of the way that it has. */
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

  /** In pixels, since the last event; none for a resize. */
  getMovedDelta(): number | undefined {
    return this._delta
  }

  /** As a part of the way. */
  getScaledDelta(): number | undefined {
    return this._scaledDelta
  }
}
KroObj.createSubclass(KroScrollbarEvent, KroBaseComponentEvent, 'KroScrollbarEvent')
