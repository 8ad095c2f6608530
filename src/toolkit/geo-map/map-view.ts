/** A longitude and a latitude, in degrees. */
export interface Place {
  x: number
  y: number
}

export interface Bounds {
  minX: number
  maxX: number
  minY: number
  maxY: number
}

/** The addresses of a marker's pictures, one for each state. */
export interface Pictures {
  source: string
  sourceHover: string
  sourceSelected: string
  sourceHoverSelected: string
}

/** What a service needs to know about a marker. */
export interface MarkerLook {
  place: Place
  picture: string
  tooltip: string | null
  /** Whether it drops onto the map, if the service supports that. */
  isDropped: boolean
}

export type MarkerListeners = { [Event in 'mouseover' | 'mouseout' | 'click']?: () => void }

/** The map of an external service in an element of the page. */
export interface MapView<Marker = unknown> {
  /** For markers without pictures of their own. */
  readonly pictures: Pictures
  addMarker(look: MarkerLook, listeners: MarkerListeners): Marker
  setPicture(marker: Marker, picture: string): void
  /** Removes markers and keeps the others. */
  removeMarkers(markers: readonly Marker[], others: readonly Marker[]): void
  /** Moves and zooms the map to show all of the bounds. */
  fit(bounds: Bounds): void
  /**
   * Resolves to undefined if the service does not know the address. Rejects if the service cannot be reached, or if the
   * address is no longer needed when its turn comes.
   */
  findPlace(address: string, isNeeded: () => boolean): Promise<Place | undefined>
  /** Called when the first markers are on the map. */
  display(): void
  /** Called when the size of the element has changed. */
  resize?(): void
}
