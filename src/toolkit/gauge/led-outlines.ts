import { KroMatrix, type KroRectangle } from '#toolkit'

/** The outline of a figure that points up, in its own coordinate system. */
export interface LedOutline {
  commands: string
  box: Pick<KroRectangle, 'x' | 'y' | 'w' | 'h'>
}

/** The outlines of lamps that have a direction, and those of their gloss, which have sharp corners. */
export const LED_OUTLINES: Record<'triangle' | 'arrow', Record<'lamp' | 'gloss', LedOutline>> = {
  triangle: {
    lamp: {
      commands: 'M8,86.6 Q0,86.6 3.46,78.6 L46,6.93 Q50,0 54,6.93 L96.54,78.6 Q100,86.6 92,86.6 Z',
      box: { x: 2.415, y: 3.465, w: 95.17, h: 83.135 },
    },
    gloss: { commands: 'M0,86.6 L50,0 L100,86.6 Z', box: { x: 0, y: 0, w: 100, h: 86.6 } },
  },
  arrow: {
    lamp: {
      commands:
        'M50,95 L71,95 Q74.414,94.414 75,91 L75,60 L92,60 Q98.5,59.1 95,54 L52,12 Q50,11 48,12 ' +
        'L5,54 Q1.5,59.1 8,60 L25,60 L25,91 Q25.586,94.414 29,95 Z',
      box: { x: 3.775, y: 11.5, w: 92.45, h: 83.5 },
    },
    gloss: {
      commands: 'M75,98 L75,58 L97.5,58 L50,11 L2.5,58 L25,58 L25,98 Z',
      box: { x: 2.5, y: 11, w: 95, h: 87 },
    },
  },
}

/**
 * Returns the direction in degrees, anticlockwise from the right. Anything but a multiple of 90 points to the right.
 */
export function readRotation(rotation: unknown): number {
  const degrees = Number(rotation)
  return degrees % 90 === 0 ? degrees : 0
}

/** Returns the transform that rotates an outline and makes it as large as fits in the middle of the space. */
export function placeOutline(
  { x, y, w, h }: LedOutline['box'],
  rotation: number,
  space: KroRectangle,
): KroMatrix {
  const isUpright = rotation % 180 !== 0
  const [width, height] = isUpright ? [w, h] : [h, w]
  const scale = Math.min(space.w / width, space.h / height)
  const matrix = new KroMatrix()
  matrix.translate(-x - w / 2, -y - h / 2)
  matrix.rotate(((90 - rotation) * Math.PI) / 180)
  matrix.scale(scale, scale)
  const center = space.getCenter()
  matrix.translate(center.x, center.y)
  return matrix
}
