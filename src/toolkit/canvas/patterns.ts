import type { KroCanvasContext, KroImageFill, KroPatternFill } from '#toolkit'
import { isLoaded, requestPicture } from './pictures.ts'
import type { KroCanvasShape } from './shape.ts'

const tiles = new WeakMap<KroPatternFill, HTMLCanvasElement>()

export function tilePattern(surface: CanvasRenderingContext2D, fill: KroPatternFill): CanvasPattern {
  const tile = tiles.get(fill) ?? drawTile(fill)
  tiles.set(fill, tile)
  const pattern = surface.createPattern(tile, 'repeat')!
  pattern.setTransform(new DOMMatrix(fill.getMatrix()._toList()))
  return pattern
}

function drawTile(fill: KroPatternFill): HTMLCanvasElement {
  const { size, background, figure } = fill.getTile()
  const tile = document.createElement('canvas')
  tile.width = size
  tile.height = size
  const surface = tile.getContext('2d')!
  surface.globalAlpha = background.alpha
  surface.fillStyle = background.color
  surface.fillRect(0, 0, size, size)
  if (!figure) return tile
  const outline = new Path2D(figure.d)
  surface.globalAlpha = figure.alpha
  surface.fillStyle = figure.color
  surface.strokeStyle = figure.color
  surface.lineCap = 'square'
  if (figure.isFilled) surface.fill(outline)
  surface.stroke(outline)
  return tile
}

/** Each drawing requests a picture once, and is repainted when it has loaded. */
const requests = new WeakMap<KroCanvasContext, WeakMap<KroImageFill, HTMLImageElement>>()

/** Returns a pattern that repeats the picture in tiles of the fill's bound, or undefined until it has loaded. */
export function imagePattern(
  surface: CanvasRenderingContext2D,
  fill: KroImageFill,
  shape: KroCanvasShape,
): CanvasPattern | undefined {
  const [bound, address] = [fill.getBound(), fill.getSrc()]
  if (!bound?.w || !bound.h || !address) return undefined
  const context = shape.getObj().getContext() as KroCanvasContext
  const requested = requests.get(context) ?? new WeakMap<KroImageFill, HTMLImageElement>()
  requests.set(context, requested)
  const picture = requested.get(fill) ?? requestPicture(address, context)
  requested.set(fill, picture)
  if (!isLoaded(picture)) return undefined
  const pattern = surface.createPattern(picture, 'repeat')!
  const [scaleX, scaleY] = [bound.w / picture.naturalWidth, bound.h / picture.naturalHeight]
  pattern.setTransform(new DOMMatrix([scaleX, 0, 0, scaleY, bound.x, bound.y]))
  return pattern
}
