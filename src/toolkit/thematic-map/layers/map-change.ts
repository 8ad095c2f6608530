import type { KroDisplayable } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'

/** An area, a marker or the like, with everything that belongs to it. */
export interface MapPart {
  isShown(): boolean
  show(): void
  hide(): void
  /**
   * Adjusts the part to the zoom while it is shown. During a zoom gesture, slow updates may be postponed to its end.
   */
  HandleZoomEvent(zoom: number, isZooming?: boolean): void
  /** Returns all its visible parts. */
  getShownParts(): KroDisplayable[]
}

/** The parts that enter and leave when a map changes. They can be faded before the change ends. */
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

  /** Hides the parts that leave, which stay in place until then. */
  end(): void {
    for (const part of this.leaving) {
      const objects = part.getShownParts()
      part.hide()
      // A fade leaves them transparent, but they may be shown again.
      for (const obj of objects) if (obj.getAlpha() !== 1) obj.setAlpha(1)
    }
    this.leaving.clear()
    this.#drawing.showInView()
  }
}
