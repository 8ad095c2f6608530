import type {
  KroDisplayable,
  KroSelectableLineMarker,
  KroSelectablePolygon,
  KroZOrderManager,
} from '#toolkit'

type SelectableShape = KroSelectablePolygon | KroSelectableLineMarker

/** Keeps the selected and hovered shapes of one drawing above the others. */
export class ShapeOrder implements KroZOrderManager {
  readonly #inFront = new Set<KroDisplayable>()
  /** The original index of each shape, from the first time that one of its siblings is moved. */
  readonly #places = new Map<KroDisplayable, number>()

  bringToFrontOfSelection(shape: SelectableShape): void {
    const shapes = this.#findNeighbours(shape)
    this.#inFront.add(shape)
    moveTo(shape, shapes.length - 1)
  }

  /** Moves the shape back to its original place, as it would otherwise keep covering shapes that belong above it. */
  pushToBackOfSelection(shape: SelectableShape): void {
    const others = this.#findNeighbours(shape).filter(other => other !== shape)
    this.#inFront.delete(shape)
    const isAbove = (other: KroDisplayable) =>
      this.#inFront.has(other) || this.#places.get(other)! > this.#places.get(shape)!
    const place = others.findIndex(isAbove)
    moveTo(shape, place < 0 ? others.length : place)
  }

  /** Returns all siblings, including the shape itself. */
  #findNeighbours(shape: KroDisplayable): readonly KroDisplayable[] {
    const shapes = shape.getParent()?._getChildren() ?? []
    if (!this.#places.has(shape))
      for (const [place, drawn] of shapes.entries()) this.#places.set(drawn, place)
    return shapes
  }
}

function moveTo(shape: KroDisplayable, place: number): void {
  const parent = shape.getParent()
  // The browser fires no click on an element that has been moved between press and release.
  if (parent && parent.getChildAt(place) !== shape) parent.addChildAt(shape, place)
}
