import { type KroMatrix, KroRectangle } from '#toolkit'
import type { MapDrawing } from './drawing.ts'
import type { KroPanZoomCanvas } from './pan-zoom/pan-zoom-canvas.ts'

/** How far the map can be enlarged, compared to the zoom at which all of it fits. */
const ZOOM_RANGE = 10

export interface Size {
  width: number
  height: number
}

/** Keeps track of the position of a map in its canvas. */
export class Placement {
  /** The size and the bounds for which the map was last placed, and its matrix as long as the user does not move it. */
  #last: (Size & { bounds: KroRectangle; home: KroMatrix }) | undefined
  /** Whether the map should initially show the region of its data, but has no data yet. */
  #awaitsData = false

  /**
   * Keeps the view that the user has chosen, also at a different size, or else moves the map to its initial position.
   */
  place(canvas: KroPanZoomCanvas, size: Size, drawing: MapDrawing, former: MapDrawing | undefined): void {
    const bounds = drawing.getBounds()
    const isElsewhere = former ? !isSameGround(former, drawing) : !isSameBox(this.#last?.bounds, bounds)
    const last = isElsewhere ? undefined : this.#last
    const isHome = !last || last.home.equals(canvas.getContentPane().getMatrix())
    const isSameSize = last?.width === size.width && last.height === size.height
    if (isSameSize && !former && !(isHome && this.#awaitsData)) return

    const { w, h } = bounds
    const padding = 2 * canvas.getZoomToFitPadding()
    const room = { width: size.width - padding, height: size.height - padding }
    const smallest = Math.min(room.width / w, room.height / h)
    // Without a size, the map cannot be placed yet.
    if (!(smallest > 0 && smallest < Number.POSITIVE_INFINITY)) return

    const { start, startsAtData } = drawing.settings
    const dataRegion = startsAtData ? drawing.getDataRegion() : undefined
    this.#awaitsData = startsAtData && !dataRegion
    const limit = (isLimited: boolean) => {
      canvas.setMinZoom(isLimited ? smallest : null)
      canvas.setMaxZoom(isLimited ? ZOOM_RANGE * smallest : null)
      canvas.setGround(isLimited ? bounds : undefined)
    }
    limit(!(isHome && start))
    if (!isHome) canvas.zoomToFit(undefined, regionOf(viewOf(canvas), last, room))
    else if (start) canvas.zoomToFit(undefined, regionOf(start, size, room))
    else canvas.zoomToFit(undefined, dataRegion ?? bounds)
    limit(true)
    drawing.follow(canvas)
    const home = isHome ? canvas.getContentPane().getMatrix().clone() : last.home
    this.#last = { ...size, bounds, home }
  }
}

/** Whether a point is the same place on both maps. */
function isSameGround(one: MapDrawing, other: MapDrawing): boolean {
  return one.settings.mapName === other.settings.mapName
}

/** Bounds change when a single area is shown alone. */
function isSameBox(one: KroRectangle | undefined, other: KroRectangle): boolean {
  return !!one && (['x', 'y', 'w', 'h'] as const).every(name => one[name] === other[name])
}

interface View {
  x: number
  y: number
  zoom: number
}

function viewOf(canvas: KroPanZoomCanvas): View {
  return { x: canvas.getPanX(), y: canvas.getPanY(), zoom: canvas.getZoom() }
}

/** Returns the region to fit into the room of a map, so that it shows the same view as at another size. */
function regionOf(view: View, size: Size, room: Size): KroRectangle {
  const [width, height] = [room.width / view.zoom, room.height / view.zoom]
  const [centerX, centerY] = [(size.width / 2 - view.x) / view.zoom, (size.height / 2 - view.y) / view.zoom]
  return new KroRectangle(centerX - width / 2, centerY - height / 2, width, height)
}
