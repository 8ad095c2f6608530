import { KroColorUtils } from '#toolkit'

/** The alpha of a paint counts on top of that of its colour. In CSS alpha does not come first. */
export function colorWith(color: string, alpha = 1): string {
  if (alpha !== 1) return KroColorUtils.setAlpha(color, alpha * KroColorUtils.getAlpha(color))
  return color.startsWith('#') && color.length === 9 ? KroColorUtils.getRGBA(color) : color
}
