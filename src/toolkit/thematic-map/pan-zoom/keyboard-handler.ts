import {
  type KroEventManager,
  KroKeyboardEvent,
  KroKeyboardHandler,
  type KroKeyboardNavigable,
  KroObj,
} from '#toolkit'
import { KroPanZoomCanvas } from './pan-zoom-canvas.ts'
import type { KroAbstractPanZoomComponent } from './pan-zoom-component.ts'

const { NUMPAD_ZERO, PAGE_DOWN, PAGE_UP, ZERO, isEquals, isMinus, isPlus, isUnderscore } = KroKeyboardEvent

/** Moves and zooms the content of a component with keys. */
export class KroPanZoomCanvasKeyboardHandler extends KroKeyboardHandler {
  declare _component: KroAbstractPanZoomComponent

  constructor(component?: KroAbstractPanZoomComponent, manager?: KroEventManager) {
    super()
    if (new.target === KroPanZoomCanvasKeyboardHandler) this.Init(component!, manager!)
  }

  override Init(component: any, manager: any): void {
    super.Init(manager)
    this._component = component
  }

  /** Keys that the component handles are not passed on to the page. */
  override processKeyDown(event: KroKeyboardEvent): KroKeyboardNavigable | undefined {
    if (!this._moveCanvas(event)) return super.processKeyDown(event)
    event.stopPropagation()
    return undefined
  }

  /** Returns whether the key moves or zooms the content. */
  _moveCanvas(event: KroKeyboardEvent): boolean {
    const { keyCode, ctrlKey, shiftKey } = event
    const canvas = this._component.getPanZoomCanvas()
    const { DEFAULT_PAN_INCREMENT, DEFAULT_ZOOM_INCREMENT } = KroPanZoomCanvas
    if (keyCode === PAGE_UP || keyCode === PAGE_DOWN) {
      const step = keyCode === PAGE_UP ? DEFAULT_PAN_INCREMENT : -DEFAULT_PAN_INCREMENT
      if (ctrlKey || shiftKey) canvas.panBy(step, 0)
      else canvas.panBy(0, step)
    } else if (isEquals(event) || isPlus(event)) canvas.zoomBy(1 + DEFAULT_ZOOM_INCREMENT)
    else if (isMinus(event) || isUnderscore(event)) canvas.zoomBy(1 / (1 + DEFAULT_ZOOM_INCREMENT))
    else if ((keyCode === ZERO || keyCode === NUMPAD_ZERO) && !ctrlKey && !shiftKey) canvas.zoomToFit()
    else return false
    return true
  }
}
KroObj.createSubclass(KroPanZoomCanvasKeyboardHandler, KroKeyboardHandler, 'KroPanZoomCanvasKeyboardHandler')
