import {
  KroAgent,
  KroContainer,
  type KroContext,
  KroImage,
  KroMatrix,
  KroObj,
  KroRectangle,
  KroSimpleObjPeer,
  KroStyleUtils,
} from '#toolkit'
import type { AnimatedShape } from './animated-shapes.ts'
import { needleRotation, ratioOf } from './dial-angles.ts'
import type { KroDialGauge } from './dial-gauge.ts'
import { layOutDial, type PlacedPicture } from './dial-layout.ts'
import { KroGaugeRenderer } from './gauge-renderer.ts'
import { KroGaugeDataUtils } from './thresholds.ts'

/** Holds the needle with its pivot at the origin, and turns it. */
export class KroDialGaugeIndicator extends KroContainer implements AnimatedShape {
  declare _angleRads: number

  constructor(context?: KroContext) {
    super()
    if (new.target === KroDialGaugeIndicator) this.Init(context!)
  }

  /** Takes an angle in radians, clockwise from the position where the needle points up. */
  setAngle(angle: number): void {
    this._angleRads = angle
    const matrix = new KroMatrix(this._context)
    matrix.rotate(angle)
    this.setMatrix(matrix)
  }

  getAnimationParams(): number[] {
    return [this._angleRads]
  }

  setAnimationParams([angle]: number[]): void {
    this.setAngle(angle!)
  }
}
KroObj.createSubclass(KroDialGaugeIndicator, KroContainer, 'KroDialGaugeIndicator')

/** Draws the face, the needle and the value, from back to front. */
export const KroDialGaugeRenderer = {
  render(gauge: KroDialGauge, container: KroContainer, width: number, height: number): void {
    const space = new KroRectangle(0, 0, width, height)
    if (!KroGaugeDataUtils.hasData(gauge)) {
      KroGaugeRenderer.renderEmptyText(gauge, container, space)
      return
    }
    const { background, indicator, readOnly } = gauge.Options
    const context = gauge.getContext()
    const isR2L = KroStyleUtils.isLocaleR2L()
    const isTouchDevice = KroAgent.getAgent().isTouchDevice()
    const { face, needle, pivot, labelSpace } = layOutDial(background, indicator, space, isR2L, isTouchDevice)
    gauge.__anchorPt = pivot
    gauge.__face = face?.box

    if (face) container.addChild(newImage(context, face))
    if (needle) {
      const turning = new KroDialGaugeIndicator(context)
      turning.addChild(newImage(context, needle))
      turning.setAngle(needleRotation(background, ratioOf(gauge.__getData()), isR2L))
      gauge.__shapes.push(turning)
      const place = new KroContainer(context)
      place.setTranslateX(pivot.x)
      place.setTranslateY(pivot.y)
      place.addChild(turning)
      container.addChild(place)
    }

    const { tooltip } = gauge.__getData()
    if (tooltip || readOnly === false) {
      gauge.__getEventManager().associate(container, new KroSimpleObjPeer(undefined, tooltip ?? undefined))
    }
    KroGaugeRenderer.renderLabel(gauge, container, labelSpace)
  },
}
KroObj.createSubclass(KroDialGaugeRenderer, KroObj, 'KroDialGaugeRenderer')

function newImage(context: KroContext, { source, box }: PlacedPicture): KroImage {
  return new KroImage(context, source, box.x, box.y, box.w, box.h)
}
