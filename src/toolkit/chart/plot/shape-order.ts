import type {
  KroDisplayable,
  KroSelectableLineMarker,
  KroSelectablePolygon,
  KroZOrderManager,
} from '#toolkit'

type SelectableShape = KroSelectablePolygon | KroSelectableLineMarker

/** Keeps the shapes of one drawing that are selected or hovered above those that could cover them. */
export class ShapeOrder implements KroZOrderManager {
  readonly #inFront = new Set<KroDisplayable>()
  /** Where each shape was drawn, from the first time that one of its neighbours moves. */
  readonly #places = new Map<KroDisplayable, number>()

  bringToFrontOfSelection(shape: SelectableShape): void {
    const shapes = this.#findNeighbours(shape)
    this.#inFront.add(shape)
    moveTo(shape, shapes.length - 1)
  }

  /** Back to where it was drawn, or it would go on hiding shapes that lie above it. */
  pushToBackOfSelection(shape: SelectableShape): void {
    const others = this.#findNeighbours(shape).filter(other => other !== shape)
    this.#inFront.delete(shape)
    const isAbove = (other: KroDisplayable) =>
      this.#inFront.has(other) || this.#places.get(other)! > this.#places.get(shape)!
    const place = others.findIndex(isAbove)
    moveTo(shape, place < 0 ? others.length : place)
  }

  /** With the shape itself. */
  #findNeighbours(shape: KroDisplayable): readonly KroDisplayable[] {
    const shapes = shape.getParent()?._getChildren() ?? []
    if (!this.#places.has(shape))
      for (const [place, drawn] of shapes.entries()) this.#places.set(drawn, place)
    return shapes
  }
}

function moveTo(shape: KroDisplayable, place: number): void {
  const parent = shape.getParent()
  // The browser takes no press and release for a click when the element moved meanwhile.
  if (parent && parent.getChildAt(place) !== shape) parent.addChildAt(shape, place)
}
