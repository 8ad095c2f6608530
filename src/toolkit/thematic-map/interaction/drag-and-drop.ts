import { type KroDisplayable, type KroDragSource, type KroEventManager, KroObj, KroPoint } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'
import { KroAbstractPanZoomComponent } from '../pan-zoom/pan-zoom-component.ts'
import type { KroThematicMapDropTarget } from './drop-target.ts'

/**
 * The drag and drop methods of a map, for pages that implement drag and drop themselves. The rows of selected data can
 * be dragged, and areas accept drops. Points are in the coordinates of the stage.
 */
export abstract class DragAndDropMap extends KroAbstractPanZoomComponent {
  declare _drawing: MapDrawing | undefined
  /** The target that was last under the drag. */
  declare _dropTarget: KroThematicMapDropTarget | undefined

  abstract getEventHandler(): KroEventManager

  _getDragSource(): KroDragSource {
    return this.getEventHandler().DragSource!
  }

  /** Returns the id of the data layer under the pointer if the page accepts drags from it. */
  isDragAvailable(_x: number, _y: number, clientIds: readonly unknown[]): unknown {
    return this._getDragSource().isDragAvailable(clientIds) ?? false
  }

  getDragTransferable(x: number, y: number): unknown {
    return this._getDragSource().getDragTransferable(x, y)
  }

  getDragOverFeedback(x: number, y: number): KroDisplayable | KroDisplayable[] | undefined {
    return this._getDragSource().getDragOverFeedback(x, y)
  }

  getDragContext(x: number, y: number): unknown {
    return this._getDragSource().getDragContext(x, y)
  }

  getDragOffset(x: number, y: number): KroPoint | undefined {
    return this._getDragSource().getDragOffset(x, y)
  }

  getPointerOffset(xOffset: number, yOffset: number): KroPoint {
    return this._getDragSource().getPointerOffset(xOffset, yOffset)
  }

  initiateDrag(): void {
    this._getDragSource().initiateDrag()
  }

  dragDropEnd(): void {
    this._getDragSource().dragDropEnd()
  }

  /** Returns the id of the layer whose area is under the drag. */
  acceptDrag(x: number, y: number): string | undefined {
    const point = this._toContent(x, y)
    const targets = this._drawing?.areaLayers.map(layer => layer.getDropTarget()) ?? []
    const target = targets.find(candidate => candidate.getDropSite(...point))
    if (target !== this._dropTarget) this.dragExit()
    this._dropTarget = target
    return target?.acceptDrag(...point)
  }

  dragEnter(): void {}

  dragExit(): void {
    this._dropTarget?.dragExit()
  }

  getDropSite(x: number, y: number): { regionId: string } | undefined {
    return this._dropTarget?.getDropSite(...this._toContent(x, y))
  }

  _toContent(x: number, y: number): [x: number, y: number] {
    const point = this.getPanZoomCanvas().getContentPane().stageToLocal(new KroPoint(x, y))
    return [point.x, point.y]
  }
}
KroObj.createSubclass(DragAndDropMap, KroAbstractPanZoomComponent, 'DragAndDropMap')
