import { KroAgent, type KroDisplayable, KroDocumentUtils, KroObj, KroPoint, type KroStage } from '#toolkit'
import { findDisplayable } from './elements.ts'

export const KroSvgDocumentUtils = {
  ...KroDocumentUtils,

  /** What is drawn at a client position. */
  elementFromPoint(clientX: number, clientY: number): KroDisplayable | undefined {
    return findDisplayable(KroAgent.getAgent().elementFromPagePoint(clientX, clientY))
  },

  elementFromTouch(touch: { clientX: number; clientY: number }): KroDisplayable | undefined {
    return KroSvgDocumentUtils.elementFromPoint(touch.clientX, touch.clientY)
  },

  getStageAbsolutePosition(stage: KroStage): KroPoint {
    const { x, y } = KroAgent.getAgent().getElementPosition(stage.getContext()._root)
    return new KroPoint(Math.trunc(x), Math.trunc(y))
  },

  getStageRelativePosition(stage: KroStage, pageX: number, pageY: number): KroPoint {
    const origin = KroSvgDocumentUtils.getStageAbsolutePosition(stage)
    return new KroPoint(pageX - origin.x, pageY - origin.y)
  },

  /** The page position of a point of the stage. */
  getPageRelativePosition(stage: KroStage, stageX: number, stageY: number): KroPoint {
    const origin = KroSvgDocumentUtils.getStageAbsolutePosition(stage)
    return new KroPoint(stageX + origin.x, stageY + origin.y)
  },

  isFilterSupported(): boolean {
    const agent = KroAgent.getAgent()
    return agent.getPlatform() !== KroAgent.IE_PLATFORM && !agent.isSafari()
  },

  isStrokeTimeoutRequired: (): boolean => KroAgent.getAgent().isChrome(),

  /** Whether what a clip path hides still takes input. */
  isEventAvailableOutsideClip: (): boolean => KroAgent.getAgent().isSafari(),

  /** Takes native events, and those that listeners of display objects get. */
  cancelDomEvent(event: Pick<Event, 'stopPropagation' | 'preventDefault'> | undefined): void {
    event?.stopPropagation()
    event?.preventDefault()
  },
}
KroObj.createSubclass(KroSvgDocumentUtils, KroDocumentUtils, 'KroSvgDocumentUtils')
