/** A picture of a part of a dial, in pixels. */
interface DialImage {
  source: string
  width: number
  height: number
  /** For pages that run from right to left. */
  bidi?: boolean
}

/** The face of a dial. All places are those of its first picture. */
export interface DialBackground {
  /** Where the needle turns. */
  anchorX: number
  anchorY: number
  /** Where it points for the least value, in degrees anticlockwise from 3 o'clock, and how far it turns from there. */
  startAngle: number
  angleExtent: number
  /** The length of the needle, in halves of the face's smaller side. */
  indicatorLength: number
  images: DialImage[]
  /** Where the value stands. */
  metricLabelBounds: { x: number; y: number; width: number; height: number }
}

export interface DialIndicator {
  anchorX: number
  anchorY: number
  images: DialImage[]
}

export const DIAL_GAUGE_IMAGE_PATH = 'css/images/chart/gauge/'

/** The parts of a dial that names none, or one that nobody knows. */
export const DEFAULT_DIAL_GAUGE_PROPERTIES = { background: 'circleAntique', indicator: 'needleAntique' }

type Box = [x: number, y: number, width: number, height: number]

/** The faces and needles by name. */
export const DefaultDialGaugeStyle: {
  backgrounds: Record<string, DialBackground>
  indicators: Record<string, DialIndicator>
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
): DialBackground {
  const picture = (size: number, height: number, bidi?: true): DialImage => ({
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
): DialIndicator {
  const source = `${DIAL_GAUGE_IMAGE_PATH}${folder}/needle-1600x1600.png`
  return { anchorX, anchorY, images: [{ source, width, height }] }
}
