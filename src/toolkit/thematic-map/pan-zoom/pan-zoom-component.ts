import { KroObj, KroPanEvent, KroZoomEvent } from '#toolkit'
import { KroPanZoomCanvas } from './pan-zoom-canvas.ts'
import { KroAbstractComponent } from './xml-component.ts'

/** A component whose drawing the user can move and zoom. */
export abstract class KroAbstractPanZoomComponent extends KroAbstractComponent {
  /** Created when the component is first drawn, and kept as long as the component exists. */
  declare _panZoomCanvas: KroPanZoomCanvas

  override InitComponentInternal(): void {
    super.InitComponentInternal()
    const [width, height] = [this.GetWidth(), this.GetHeight()]
    if (this._panZoomCanvas) this._panZoomCanvas.setSize(width, height)
    else {
      this._panZoomCanvas = this.CreatePanZoomCanvas(width, height)
      this.addChild(this._panZoomCanvas)
    }
  }

  CreatePanZoomCanvas(width: number, height: number): KroPanZoomCanvas {
    const canvas = new KroPanZoomCanvas(this.getContext(), width, height)
    canvas.addEventListener(KroPanEvent.TYPE, this.HandlePanEvent, false, this)
    canvas.addEventListener(KroZoomEvent.TYPE, this.HandleZoomEvent, false, this)
    return canvas
  }

  HandlePanEvent(_event: KroPanEvent): void {}

  HandleZoomEvent(_event: KroZoomEvent): void {}

  getPanZoomCanvas(): KroPanZoomCanvas {
    return this._panZoomCanvas
  }
}
KroObj.createSubclass(KroAbstractPanZoomComponent, KroAbstractComponent, 'KroAbstractPanZoomComponent')
