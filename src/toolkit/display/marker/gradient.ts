import { KroObj } from '../../core/obj.ts'
import { KroColorUtils } from '../../draw/color.ts'
import { type KroGradientFill, KroLinearGradientFill, KroRadialGradientFill } from '../../draw/fills.ts'
import { KroRectangle } from '../../draw/values.ts'
import { KroDisplayableUtils } from '../displayable-utils.ts'
import { KroMarker } from './marker.ts'

export const KroMarkerGradient = {
  /** Returns a gradient that makes a marker of one colour look three-dimensional. */
  createMarkerGradient(color: string, marker: KroMarker, opacity: number): KroGradientFill {
    const { getPound, getPastel, getDarker } = KroColorUtils
    const alphas = [opacity, opacity, opacity, opacity]
    const box = KroDisplayableUtils._getDimForced(marker.getContext(), marker) ?? new KroRectangle()
    const size = Math.min(box.w, box.h)
    const light = getPound(getPastel(color, 0.2))
    const dark = getPound(getDarker(color, 0.8))
    if (marker.getType() === KroMarker.HUMAN) {
      const colors = [light, getPound(getDarker(color, 0.9)), color, dark]
      return new KroLinearGradientFill(
        135,
        colors,
        alphas,
        [0, 0.3, 0.7, 1],
        [-size / 2, -size / 2, size, size],
      )
    }
    const colors = [light, getPound(getPastel(color, 0.1)), color, dark]
    const { x, y } = box.getCenter()
    const r = size / 2
    return new KroRadialGradientFill(colors, alphas, [0, 0.5, 0.75, 1], x, y, r, [-r, -r, 2 * r, 2 * r])
  },
}
KroObj.createSubclass(KroMarkerGradient, KroObj, 'KroMarkerGradient')
