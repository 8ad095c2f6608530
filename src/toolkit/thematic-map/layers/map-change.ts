import type { KroDisplayable } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'

/** An area, a marker or the like, with all that belongs to it. */
export interface MapPart {
  isShown(): boolean
  show(): void
  hide(): void
  /** Follows the map, as long as the part is shown. While the user zooms, what takes long may wait for the end. */
  HandleZoomEvent(zoom: number, isZooming?: boolean): void
  /** All that is seen of it. */
  getShownParts(): KroDisplayable[]
}

/** What comes and what goes when a map shows other parts. Between the two there may be a fade. */
export class MapChange {
  readonly #drawing: MapDrawing
  readonly entering = new Set<MapPart>()
  readonly leaving = new Set<MapPart>()

  constructor(drawing: MapDrawing) {
    this.#drawing = drawing
  }

  set(part: MapPart, isShown: boolean): void {
    if (!isShown) {
      if (!part.isShown()) return
      this.entering.delete(part)
      this.leaving.add(part)
    } else if (!this.leaving.delete(part) && !part.isShown()) {
      part.show()
      if (this.#drawing.zoom) part.HandleZoomEvent(this.#drawing.zoom)
      this.entering.add(part)
    }
  }

  /** Until then what goes stays where it is. */
  end(): void {
    for (const part of this.leaving) {
      const objects = part.getShownParts()
      part.hide()
      // A fade leaves nothing of them, and they may come again.
      for (const obj of objects) if (obj.getAlpha() !== 1) obj.setAlpha(1)
    }
    this.leaving.clear()
    this.#drawing.showInView()
  }
}
