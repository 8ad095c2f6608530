import { DRAG_FEEDBACK_MARGIN, KroDnDUtils } from '../browser/svg-utils.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroPoint } from '../draw/values.ts'

// A component's side of drag and drop. The host page drives it: it asks what can be dragged, what the drag image looks
// like, and where the object may be dropped. Positions are relative to the stage.

/** An object that can be dragged. */
export interface KroDraggable {
  /** Returns the id of the component that the drag comes from, or nothing when it cannot start. */
  isDragAvailable(clientIds: unknown): unknown
  /** Returns the data that the drag carries. */
  getDragTransferable(mouseX: number, mouseY: number): unknown
  /** Returns the shapes of the drag image. */
  getDragFeedback?(mouseX: number, mouseY: number): KroDisplayable | KroDisplayable[] | undefined
  /** Called after the drag image has been measured. */
  afterDragOverFeedback?(feedback: KroDisplayable | KroDisplayable[]): void
  getDragContext?(mouseX: number, mouseY: number): unknown
}

/** Answers the host page's questions about the object that is being dragged, or could be. */
export class KroDragSource extends KroObj {
  /** The margin around the drag image, so that nothing is clipped. */
  static readonly DRAG_FEEDBACK_MARGIN = DRAG_FEEDBACK_MARGIN

  declare _context: KroContext
  /** The object under the pointer, if it can be dragged. */
  declare _dragCandidate: KroDraggable | undefined
  declare _dragObj: KroDraggable | undefined
  declare _dragCoords: KroPoint | undefined

  constructor(context?: KroContext) {
    super()
    if (new.target === KroDragSource) this.Init(context!)
  }

  Init(context: KroContext): void {
    this._context = context
    this.dragDropEnd()
  }

  getDragCandidate(): KroDraggable | undefined {
    return this._dragCandidate
  }

  setDragCandidate(obj: object | undefined): void {
    this._dragCandidate = isDraggable(obj) ? obj : undefined
  }

  isDragAvailable(clientIds: unknown): unknown {
    return this._dragCandidate?.isDragAvailable(clientIds)
  }

  /** Starts the drag of the candidate, and returns its data. */
  getDragTransferable(mouseX: number, mouseY: number): unknown {
    if (!this._dragCandidate) return undefined
    this._dragObj = this._dragCandidate
    this._dragCoords = new KroPoint(mouseX, mouseY)
    return this._dragObj.getDragTransferable(mouseX, mouseY)
  }

  /** Returns the shapes of the drag image. Hides the tooltip, as this is the last call before the image is made. */
  getDragOverFeedback(mouseX: number, mouseY: number): KroDisplayable | KroDisplayable[] | undefined {
    this._context.getTooltipManager().hideTooltip()
    return this._dragObj?.getDragFeedback?.(mouseX, mouseY)
  }

  getDragContext(mouseX: number, mouseY: number): unknown {
    return this._dragObj?.getDragContext?.(mouseX, mouseY)
  }

  getDragObject(): KroDraggable | undefined {
    return this._dragObj
  }

  getDragCoords(): KroPoint | undefined {
    return this._dragCoords
  }

  /** Returns the position of the pointer within the drag image. */
  getDragOffset(mouseX: number, mouseY: number): KroPoint | undefined {
    const feedback = this.getDragOverFeedback(mouseX, mouseY)
    if (!feedback) return undefined
    const bounds = KroDnDUtils.getDragFeedbackBounds(feedback, this._context.getStage())
    this._dragObj!.afterDragOverFeedback?.(feedback)
    if (!bounds) return undefined
    return new KroPoint(mouseX - bounds.x + DRAG_FEEDBACK_MARGIN, mouseY - bounds.y + DRAG_FEEDBACK_MARGIN)
  }

  /** The drag is always at the position of the pointer. */
  getPointerOffset(_xOffset: number, _yOffset: number): KroPoint {
    return new KroPoint(0, 0)
  }

  /** Ends the touch and hold, as the finger now drags something. */
  initiateDrag(): void {
    this._context.getTouchManager().cancelTouchHold()
  }

  dragDropEnd(): void {
    this._dragCandidate = undefined
    this._dragObj = undefined
    this._dragCoords = undefined
  }
}
KroObj.createSubclass(KroDragSource, KroObj, 'KroDragSource')

function isDraggable(obj: object | undefined): obj is KroDraggable {
  const { isDragAvailable, getDragTransferable } = (obj ?? {}) as Partial<KroDraggable>
  return !!isDragAvailable && !!getDragTransferable
}

/** Accepts drops. This base class accepts none. */
export class KroDropTarget extends KroObj {
  /** Returns the id of the component that would accept a drop at the point, or nothing when none would. */
  acceptDrag(_mouseX: number, _mouseY: number, _clientIds: unknown): unknown {
    return undefined
  }

  dragEnter(): void {}

  dragExit(): void {}

  /** Returns what the object was dropped on. */
  getDropSite(_mouseX: number, _mouseY: number): unknown {
    return undefined
  }
}
KroObj.createSubclass(KroDropTarget, KroObj, 'KroDropTarget')

/** Lets an object refuse to be dragged. */
export class KroDragRecognizer extends KroObj {
  prepDrag(): void {}

  abortPrep(): void {}

  recognizeDrag(): boolean {
    return true
  }
}
KroObj.createSubclass(KroDragRecognizer, KroObj, 'KroDragRecognizer')
