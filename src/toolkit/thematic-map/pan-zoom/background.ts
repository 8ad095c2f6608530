import { KroColorUtils, type KroFill, KroRadialGradientFill } from '#toolkit'

const STOPS = [0, 45 / 255, 190 / 255, 1]

/** How far the colour is lightened for the tint: #7396C8 becomes #AECDEA. */
const TINT = { red: 59 / 140, green: 55 / 105, blue: 34 / 55 }

/** Returns a gradient like light from above that fades into the colour, or undefined for "none". */
export function backgroundFill(color: string, width: number, height: number): KroFill | undefined {
  if (color === 'none') return undefined
  const { getRed, getGreen, getBlue, getAlpha, getRGB, makePound } = KroColorUtils
  const lighten = (channel: number, share: number) => Math.round(channel + share * (255 - channel))
  const tint = makePound(
    lighten(getRed(color), TINT.red),
    lighten(getGreen(color), TINT.green),
    lighten(getBlue(color), TINT.blue),
  )
  const alpha = getAlpha(color)
  const [w, h] = [2.89 * width, 1.7 * height]
  const [x, y] = [(width - w) / 2, -35]
  return new KroRadialGradientFill(
    ['#FFFFFF', '#FFFFFF', tint, getRGB(color)],
    STOPS.map(() => alpha),
    STOPS,
    x + w / 2,
    y + h / 2,
    0.75 * Math.min(w, h),
    [x, y, w, h],
  )
}
