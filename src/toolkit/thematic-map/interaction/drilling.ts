import { KroRectangle } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'
import type { KroMapAreaLayer } from '../layers/area-layer.ts'

/** Has areas of a map stand for themselves, or for what lies within them. The map shows it with its next step. */
export class Drilling {
  readonly #drawing: MapDrawing
  /** What the next step is about: what has been selected, or where the last step has led. */
  #layer: KroMapAreaLayer | undefined
  #areaIds: readonly string[] = []

  constructor(drawing: MapDrawing) {
    this.#drawing = drawing
  }

  select(layer: KroMapAreaLayer, areaIds: readonly string[]): void {
    this.#layer = layer
    this.#areaIds = areaIds
  }

  /** Opens what the data say. */
  followData(): void {
    for (const layer of this.#drawing.areaLayers) {
      for (const dataLayer of layer.getDataLayers()) {
        const { isComplete, areaIds } = dataLayer.takeAreasToDrill()
        if (isComplete) layer.setDrilled(layer.getDrilled(), false)
        if (areaIds.length) this.#open(layer, areaIds)
      }
    }
  }

  /** Answers the box of what it opens. */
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
    // The way back needs no new selection.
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
