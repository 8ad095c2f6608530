import { KroColorUtils } from '#toolkit'

/**
 * Returns the colour for CSS, with its alpha multiplied by that of the paint. Colours like `#80ff0000` begin with the
 * alpha, which CSS does not support.
 */
export function colorWith(color: string, alpha = 1): string {
  if (alpha !== 1) return KroColorUtils.setAlpha(color, alpha * KroColorUtils.getAlpha(color))
  return color.startsWith('#') && color.length === 9 ? KroColorUtils.getRGBA(color) : color
}
