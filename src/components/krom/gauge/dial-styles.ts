import type { DialBackground, DialIndicator } from '#gauge'
import type { PictureSize } from '#toolkit'

/** The built-in parts set all options. */
export type Face = Required<DialBackground>
export type Needle = Required<DialIndicator>

export const DIAL_GAUGE_IMAGE_PATH = 'css/images/chart/gauge/'

/** The parts of a dial that names none, or an unknown one. */
export const DEFAULT_DIAL_GAUGE_PROPERTIES = { background: 'circleAntique', indicator: 'needleAntique' }

type Box = [x: number, y: number, width: number, height: number]

/** The faces and needles by name. */
export const DefaultDialGaugeStyle: {
  backgrounds: Record<string, Face>
  indicators: Record<string, Needle>
} = {
  backgrounds: {
    rectangleAntique: face(
      'antique/bg-rectangle',
      [168, 335],
      [100.5, 95.8],
      [207.6, 235],
      1.05,
      [79, 125, 42, 40],
    ),
    domeAntique: face('antique/bg-dome', [176, 352], [99.3, 95.8], [195.5, 210.8], 0.98, [81, 135, 38, 35]),
    circleAntique: face('antique/bg-circle', [200, 400], [100, 100], [220.5, 261.1], 0.85, [77, 133, 46, 34]),
    rectangleLight: face('light/bg-rectangle', [154, 307], [100, 91.445], [211, 242], 1.1, [78, 75, 44, 38]),
    domeLight: face('light/bg-dome', [138, 276], [100.2, 89], [201, 222], 1.23, [80, 70, 41, 39]),
    circleLight: face('light/bg-circle', [200, 400], [100, 100], [220.5, 261.1], 0.82, [76, 82, 48, 40]),
    circleDark: face('dark/bg-circle', [200, 400], [100, 100], [220.5, 261.5], 0.82, [76, 82, 48, 40]),
    rectangleDark: face('dark/bg-rectangle', [154, 307], [100.2, 99.5], [201, 222], 1.1, [80, 83, 41, 36]),
    domeDark: face('dark/bg-dome', [138, 276], [100.2, 89], [201, 222], 1.23, [80, 73, 41, 36]),
  },
  indicators: {
    needleAntique: needle('antique', [81, 734], [42, 510]),
    needleLight: needle('light', [454, 652], [227, 425]),
    needleDark: needle('dark', [454, 652], [227, 425]),
  },
}

/** The heights are those of the small and of the large pictures. */
function face(
  name: string,
  [small, large]: [number, number],
  [anchorX, anchorY]: [number, number],
  [startAngle, angleExtent]: [number, number],
  indicatorLength: number,
  [x, y, width, height]: Box,
): Face {
  const picture = (size: number, height: number, bidi?: true): PictureSize => ({
    source: `${DIAL_GAUGE_IMAGE_PATH}${name}-${size}x${size}${bidi ? '-bidi' : ''}.png`,
    width: size,
    height,
    ...(bidi && { bidi }),
  })
  return {
    anchorX,
    anchorY,
    startAngle,
    angleExtent,
    indicatorLength,
    images: [picture(200, small, true), picture(200, small), picture(400, large, true), picture(400, large)],
    metricLabelBounds: { x, y, width, height },
  }
}

function needle(
  folder: string,
  [width, height]: [number, number],
  [anchorX, anchorY]: [number, number],
): Needle {
  const source = `${DIAL_GAUGE_IMAGE_PATH}${folder}/needle-1600x1600.png`
  return { anchorX, anchorY, images: [{ source, width, height }] }
}
