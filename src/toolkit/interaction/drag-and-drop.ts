import { DRAG_FEEDBACK_MARGIN, KroDnDUtils } from '../browser/svg-utils.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroPoint } from '../draw/values.ts'

// A component's side of drag and drop. The page that hosts it drives: it asks what can be dragged, how that looks, and
// where it may be dropped. Positions are those of the stage.

/** An object that can be dragged. */
export interface KroDraggable {
  /** The id of the component that the drag comes from; none when it cannot start. */
  isDragAvailable(clientIds: unknown): unknown
  /** The data that the drag carries. */
  getDragTransferable(mouseX: number, mouseY: number): unknown
  /** What pictures the drag. */
  getDragFeedback?(mouseX: number, mouseY: number): KroDisplayable | KroDisplayable[] | undefined
  /** Called once the feedback has been measured. */
  afterDragOverFeedback?(feedback: KroDisplayable | KroDisplayable[]): void
  getDragContext?(mouseX: number, mouseY: number): unknown
}

/** Answers for the object that is dragged, or could be. */
export class KroDragSource extends KroObj {
  /** Space around the picture, so that nothing of it is clipped. */
  static readonly DRAG_FEEDBACK_MARGIN = DRAG_FEEDBACK_MARGIN

  declare _context: KroContext
  /** What lies under the pointer. */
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

  /** From here on the candidate is what is dragged. */
  getDragTransferable(mouseX: number, mouseY: number): unknown {
    if (!this._dragCandidate) return undefined
    this._dragObj = this._dragCandidate
    this._dragCoords = new KroPoint(mouseX, mouseY)
    return this._dragObj.getDragTransferable(mouseX, mouseY)
  }

  /** The last call before the picture of the drag is made. */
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

  /** Where the pointer is in the picture. */
  getDragOffset(mouseX: number, mouseY: number): KroPoint | undefined {
    const feedback = this.getDragOverFeedback(mouseX, mouseY)
    if (!feedback) return undefined
    const bounds = KroDnDUtils.getDragFeedbackBounds(feedback, this._context.getStage())
    this._dragObj!.afterDragOverFeedback?.(feedback)
    if (!bounds) return undefined
    return new KroPoint(mouseX - bounds.x + DRAG_FEEDBACK_MARGIN, mouseY - bounds.y + DRAG_FEEDBACK_MARGIN)
  }

  /** The drag is where the pointer is. */
  getPointerOffset(_xOffset: number, _yOffset: number): KroPoint {
    return new KroPoint(0, 0)
  }

  /** A finger that drags something is not held any more. */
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

/** What takes a drop. This base takes none. */
export class KroDropTarget extends KroObj {
  /** The id of the component that would take a drop at the point; none when it would not. */
  acceptDrag(_mouseX: number, _mouseY: number, _clientIds: unknown): unknown {
    return undefined
  }

  dragEnter(): void {}

  dragExit(): void {}

  /** What was dropped on. */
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
