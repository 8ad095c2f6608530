import { KroAgent, type KroDisplayable, KroDocumentUtils, KroObj, KroPoint, type KroStage } from '#toolkit'
import { findDisplayable } from './elements.ts'

/** How far beside a small shape a finger still means it, in pixels, and the size from which a shape is hit as it is. */
const REACH = 20
const LARGE = 24

/** Points all over the reach of a finger, the nearest first. No shape that can be seen slips through between them. */
const STEPS = Array.from(
  { length: 49 },
  (_, at) => [((at % 7) - 3) * 6, (Math.trunc(at / 7) - 3) * 6] as const,
)
  .filter(([x, y]) => Math.hypot(x, y) <= REACH)
  .sort((one, other) => Math.hypot(...one) - Math.hypot(...other))

function isSmallTarget(obj: KroDisplayable | undefined): boolean {
  if (!obj?._logicalObjects) return false
  const { width, height } = (obj.getImpl() as unknown as { getElem(): Element })
    .getElem()
    .getBoundingClientRect()
  return Math.max(width, height) < LARGE
}

export const KroSvgDocumentUtils = {
  ...KroDocumentUtils,

  /** What is drawn at a client position. */
  elementFromPoint(clientX: number, clientY: number): KroDisplayable | undefined {
    return findDisplayable(KroAgent.getAgent().elementFromPagePoint(clientX, clientY))
  },

  /** What a finger means: the nearest small shape within its reach that stands for something, else what lies under it. */
  elementFromTouch({ clientX, clientY }: { clientX: number; clientY: number }): KroDisplayable | undefined {
    const under = KroSvgDocumentUtils.elementFromPoint(clientX, clientY)
    if (isSmallTarget(under)) return under
    const beside = STEPS.map(([x, y]) => KroSvgDocumentUtils.elementFromPoint(clientX + x, clientY + y))
    return beside.find(isSmallTarget) ?? under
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
