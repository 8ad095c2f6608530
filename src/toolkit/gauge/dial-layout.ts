import { KroPictureSizes, type KroPoint, KroRectangle, type PictureSize } from '#toolkit'
import type { DialBackground, DialIndicator } from './dial-gauge.ts'

export interface DialLayout {
  face?: PlacedPicture
  /** The needle when it points up, with the point that it turns around as the origin. */
  needle?: PlacedPicture
  /** The point that the needle turns around. */
  pivot: KroPoint
  labelSpace: KroRectangle
}

export interface PlacedPicture {
  source: string
  box: KroRectangle
}

/** Lays out a dial by the sizes that are listed for its pictures, so that none has to be loaded for it. */
export function layOutDial(
  background: DialBackground,
  indicator: DialIndicator,
  space: KroRectangle,
  isR2L: boolean,
  isTouchDevice: boolean,
): DialLayout {
  // Screens of touch devices have several pixels for each CSS pixel.
  const density = isTouchDevice ? 2 : 1
  const pictures = usable(background.images)
  const faces = KroPictureSizes.ofDirection(pictures, isR2L)
  const face = placeFace(faces, space, density)
  const { w, h } = face?.box ?? space
  return {
    face,
    needle: placeNeedle(indicator, (background.indicatorLength * Math.min(w, h)) / 2, density),
    ...(face
      ? findPlaces(background, faces[0]!, face.box, isR2L)
      : { pivot: space.getCenter(), labelSpace: space }),
  }
}

function usable(images: PictureSize[] | undefined): PictureSize[] {
  return images?.filter(({ source, width, height }) => source && width > 0 && height > 0) ?? []
}

/** Places the face in the middle of the space, as large as fits. */
function placeFace(
  faces: readonly PictureSize[],
  space: KroRectangle,
  density: number,
): PlacedPicture | undefined {
  const picture = KroPictureSizes.choose(faces, density * space.w, density * space.h)
  if (!picture) return undefined
  const { source, width, height } = picture
  const scale = Math.min(space.w / width, space.h / height)
  const [w, h] = [scale * width, scale * height]
  const { x, y } = space.getCenter()
  return { source, box: new KroRectangle(x - w / 2, y - h / 2, w, h) }
}

/** Converts positions on the face, which are given in pixels of its first picture for left-to-right pages. */
function findPlaces(
  { anchorX, anchorY, metricLabelBounds: label }: DialBackground,
  reference: PictureSize,
  face: KroRectangle,
  isR2L: boolean,
): Pick<DialLayout, 'pivot' | 'labelSpace'> {
  const scaleX = face.w / reference.width
  const scaleY = face.h / reference.height
  const onFace = (x: number, y: number, width = 0, height = 0) => {
    const left = isR2L ? reference.width - x - width : x
    return new KroRectangle(face.x + left * scaleX, face.y + y * scaleY, width * scaleX, height * scaleY)
  }
  return {
    pivot: (anchorX == null || anchorY == null ? face : onFace(anchorX, anchorY)).getCenter(),
    labelSpace: label ? onFace(label.x, label.y, label.width, label.height) : face,
  }
}

/** Places the needle. By default it turns around the middle of its lower end. */
function placeNeedle(
  { images, anchorX, anchorY }: DialIndicator,
  length: number,
  density: number,
): PlacedPicture | undefined {
  const needles = usable(images)
  const picture = KroPictureSizes.choose(needles, 0, density * length)
  if (!picture) return undefined
  const { width, height } = needles[0]!
  const [x, y] = anchorX == null || anchorY == null ? [width / 2, height] : [anchorX, anchorY]
  const w = (length * picture.width) / picture.height
  return {
    source: picture.source,
    box: new KroRectangle((-x * w) / width, (-y * length) / height, w, length),
  }
}
