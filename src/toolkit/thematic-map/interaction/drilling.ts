import { KroRectangle } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'
import type { KroMapAreaLayer } from '../layers/area-layer.ts'

/**
 * Opens areas of a map, which replaces them by the areas within them, and closes them again. The changes take effect
 * when the map is next updated.
 */
export class Drilling {
  readonly #drawing: MapDrawing
  /** The areas that the next step applies to: those that were selected last, or that the last step has led to. */
  #layer: KroMapAreaLayer | undefined
  #areaIds: readonly string[] = []

  constructor(drawing: MapDrawing) {
    this.#drawing = drawing
  }

  select(layer: KroMapAreaLayer, areaIds: readonly string[]): void {
    this.#layer = layer
    this.#areaIds = areaIds
  }

  /** Opens the areas that the data specify. */
  followData(): void {
    for (const layer of this.#drawing.areaLayers) {
      for (const dataLayer of layer.getDataLayers()) {
        const { isComplete, areaIds } = dataLayer.takeAreasToDrill()
        if (isComplete) layer.setDrilled(layer.getDrilled(), false)
        if (areaIds.length) this.#open(layer, areaIds)
      }
    }
  }

  /** Returns the box of the areas that it opens. */
  down(): KroRectangle | undefined {
    const [layer, areaIds] = [this.#layer, this.#areaIds]
    if (!layer?.getNeighbour(1) || !areaIds.length) return undefined
    if (this.#drawing.settings.drillMode === 'single') {
      const others = layer.getDrilled().filter(id => !areaIds.includes(id))
      layer.setDrilled(others, false)
    }
    this.#open(layer, areaIds)
    return areaIds
      .map(id => layer.getAreaBounds(id))
      .reduce((union, box) => union.getUnion(box), new KroRectangle())
  }

  #open(layer: KroMapAreaLayer, areaIds: readonly string[]): void {
    const child = layer.getNeighbour(1)
    if (!child) return
    layer.setDrilled(areaIds, true)
    // So the way back needs no new selection.
    this.select(
      child,
      areaIds.flatMap(id => layer.getChildrenForArea(id)[0] ?? []),
    )
  }

  up(): void {
    const parent = this.#layer?.getNeighbour(-1)
    if (!parent) return
    const left = new Set(this.#areaIds)
    const areaIds = parent.getDrilled().filter(id => {
      return parent.getChildrenForArea(id).some(child => left.has(child))
    })
    parent.setDrilled(areaIds, false)
    this.select(parent, areaIds)
  }

  reset(): void {
    const [top] = this.#drawing.areaLayers
    top?.setDrilled(top.getDrilled(), false)
  }
}
