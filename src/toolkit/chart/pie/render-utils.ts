import { KroColorUtils, KroMath, KroObj } from '#toolkit'

/** The surfaces that gradients are made for: the tops of flat and solid slices, their walls, and the rim. */
export type SliceSurface = '2D' | '3D' | 'CRUST' | 'SIDE' | 'BORDER'

type Shade = (color: string) => string
type Stop = [shade: Shade, offset: number, alpha?: number]

const lighter =
  (share: number): Shade =>
  color =>
    KroColorUtils.getRGB(KroColorUtils.getPastel(color, share))
const darker =
  (share: number): Shade =>
  color =>
    KroColorUtils.getRGB(KroColorUtils.getDarker(color, share))
const white: Shade = () => 'rgb(255,255,255)'
const black: Shade = () => 'rgb(0,0,0)'

const GRADIENTS: Record<SliceSurface, Stop[]> = {
  '2D': [
    [lighter(0.1), 0.2],
    [lighter(0.1), 0.5],
    [darker(0.9), 1],
  ],
  '3D': [
    [lighter(0.35), 0],
    [lighter(0.15), 0.29],
    [darker(0.88), 0.55],
    [lighter(0.05), 0.84],
    [lighter(0.35), 1],
  ],
  CRUST: [
    [darker(0.88), 0],
    [lighter(0.15), 0.43],
    [lighter(0.35), 0.91],
    [darker(0.88), 1],
  ],
  SIDE: [
    [darker(0.88), 0],
    [lighter(0.35), 1],
  ],
  BORDER: [
    [white, 0, 160 / 255],
    [black, 0.5, 48 / 255],
    [black, 1, 96 / 255],
  ],
}

export const KroPieRenderUtils = {
  /** Returns the point of an ellipse at an angle in degrees: 0 is at the right, 90 at the top. */
  reflectAngleOverYAxis(
    degrees: number,
    cx: number,
    cy: number,
    rx: number,
    ry: number,
  ): { x: number; y: number } {
    const angle = KroMath.degreesToRads(degrees)
    return { x: cx + Math.cos(angle) * rx, y: cy - Math.sin(angle) * ry }
  },

  getGradientColors: (baseColor: string, surface: SliceSurface): string[] =>
    GRADIENTS[surface].map(([shade]) => shade(baseColor)),

  /** Returns the alpha of each colour, multiplied by the base alpha if there is one. */
  getGradientAlphas: (baseAlpha: number | undefined, surface: SliceSurface): number[] =>
    GRADIENTS[surface].map(([, , alpha = 1]) => (baseAlpha || 1) * alpha),

  getGradientRatios: (surface: SliceSurface): number[] => GRADIENTS[surface].map(([, offset]) => offset),
}
KroObj.createSubclass(KroPieRenderUtils, KroObj, 'KroPieRenderUtils')
