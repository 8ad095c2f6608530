import { KroAgent, type KroDisplayable, KroDocumentUtils, KroObj, KroPoint, type KroStage } from '#toolkit'
import { findDisplayable } from './elements.ts'
import { findTouched } from './touch-target.ts'

export const KroSvgDocumentUtils = {
  ...KroDocumentUtils,

  /** Returns the display object at a client position. */
  elementFromPoint(clientX: number, clientY: number): KroDisplayable | undefined {
    return findDisplayable(KroAgent.getAgent().elementFromPagePoint(clientX, clientY))
  },

  elementFromTouch({ clientX, clientY }: { clientX: number; clientY: number }): KroDisplayable | undefined {
    return findTouched(KroAgent.getAgent().elementFromPagePoint(clientX, clientY), clientX, clientY)
  },

  getStageAbsolutePosition(stage: KroStage): KroPoint {
    const { x, y } = KroAgent.getAgent().getElementPosition(stage.getContext()._root)
    return new KroPoint(Math.trunc(x), Math.trunc(y))
  },

  /** Also works if the page has scaled the drawing, or given it a view box. */
  getStageRelativePosition(stage: KroStage, pageX: number, pageY: number): KroPoint {
    const client = new DOMPoint(pageX - window.scrollX, pageY - window.scrollY)
    const { x, y } = client.matrixTransform(toClient(stage).inverse())
    return new KroPoint(x, y)
  },

  /** Converts a position on the stage to a page position. */
  getPageRelativePosition(stage: KroStage, stageX: number, stageY: number): KroPoint {
    const { x, y } = new DOMPoint(stageX, stageY).matrixTransform(toClient(stage))
    return new KroPoint(x + window.scrollX, y + window.scrollY)
  },

  isFilterSupported(): boolean {
    const agent = KroAgent.getAgent()
    return agent.getPlatform() !== KroAgent.IE_PLATFORM && !agent.isSafari()
  },

  isStrokeTimeoutRequired: (): boolean => KroAgent.getAgent().isChrome(),

  /** Whether parts that are hidden by a clip path still take input. */
  isEventAvailableOutsideClip: (): boolean => KroAgent.getAgent().isSafari(),

  /** Accepts native events and events of display objects. */
  cancelDomEvent(event: Pick<Event, 'stopPropagation' | 'preventDefault'> | undefined): void {
    event?.stopPropagation()
    event?.preventDefault()
  },
}
KroObj.createSubclass(KroSvgDocumentUtils, KroDocumentUtils, 'KroSvgDocumentUtils')

/** Returns the transform from the stage to client positions. */
function toClient(stage: KroStage): DOMMatrixReadOnly {
  const root = stage.getContext()._root as SVGSVGElement
  return DOMMatrix.fromMatrix(root.getScreenCTM() ?? undefined)
}
