import { KroKeyboardEvent, KroKeyboardHandler, type KroKeyboardNavigable, KroObj } from '#toolkit'
import { KroMapDataArea } from '../objects/data-area.ts'
import { KroMapDataObject } from '../objects/data-object.ts'
import { KroPanZoomCanvasKeyboardHandler } from '../pan-zoom/keyboard-handler.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import type { KroThematicMapEventManager } from './event-manager.ts'

const { CLOSE_BRACKET, ENTER, NUMPAD_ZERO, OPEN_BRACKET, SPACE, ZERO } = KroKeyboardEvent

/**
 * Handles the keys of a map, in addition to those that move and zoom it: arrows lead from area to area, brackets to the
 * markers and back, and Enter opens an area.
 */
export class KroThematicMapKeyboardHandler extends KroPanZoomCanvasKeyboardHandler {
  declare _tmap: KroThematicMap

  constructor(tmap?: KroThematicMap, manager?: KroThematicMapEventManager) {
    super()
    if (new.target === KroThematicMapKeyboardHandler) this.Init(tmap!, manager!)
  }

  override Init(tmap: any, manager: any): void {
    super.Init(tmap, manager)
    this._tmap = tmap
  }

  override isNavigationEvent(event: KroKeyboardEvent): boolean {
    return super.isNavigationEvent(event) || event.keyCode === OPEN_BRACKET || event.keyCode === CLOSE_BRACKET
  }

  /** With the control key, only the focus moves. */
  override isSelectionEvent(event: KroKeyboardEvent): boolean {
    return this.isNavigationEvent(event) && !event.ctrlKey
  }

  override isMultiSelectEvent(event: KroKeyboardEvent): boolean {
    return event.keyCode === SPACE && !!event.ctrlKey
  }

  /** Keys that the map handles are not passed on to the page. */
  override processKeyDown(event: KroKeyboardEvent): KroKeyboardNavigable | undefined {
    const { keyCode, ctrlKey, shiftKey, altKey } = event
    const focus = this._eventManager.getFocus()
    if (keyCode === OPEN_BRACKET || keyCode === CLOSE_BRACKET) {
      event.stopPropagation()
      return this._changeKind(event)
    }
    if (keyCode === ENTER) {
      if (shiftKey) this._tmap.drillUp()
      else this._tmap.drillDown()
    } else if (keyCode === SPACE && ctrlKey) {
      this._eventManager.ProcessSelectionEventHelper(focus, true)
    } else if ((keyCode === ZERO || keyCode === NUMPAD_ZERO) && ctrlKey) {
      if (shiftKey) this._tmap.resetMap()
      else if (focus instanceof KroMapDataObject) {
        this._tmap.fitRegion(altKey ? focus.getDisplayable() : focus.getDataLayer().selection)
      }
    } else return super.processKeyDown(event)
    event.stopPropagation()
    return undefined
  }

  /** Moves the focus from an area to the nearest marker, or from a marker to the nearest area. */
  _changeKind(event: KroKeyboardEvent): KroKeyboardNavigable | undefined {
    const focus = this._eventManager.getFocus()
    const leadsToMarkers = event.keyCode === CLOSE_BRACKET
    if (focus instanceof KroMapDataArea !== leadsToMarkers) return focus
    const candidates: KroMapDataObject[] = leadsToMarkers
      ? this._tmap.getNavigableObjects()
      : this._tmap.getNavigableAreas()
    const next = candidates.length
      ? KroKeyboardHandler.getNextAdjacentNavigable<KroKeyboardNavigable>(focus, event, candidates)
      : focus
    this._eventManager.setFocus(next)
    return next
  }
}
KroObj.createSubclass(
  KroThematicMapKeyboardHandler,
  KroPanZoomCanvasKeyboardHandler,
  'KroThematicMapKeyboardHandler',
)
