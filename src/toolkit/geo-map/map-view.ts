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

/** The addresses of a marker's pictures, by what the user does with it. */
export interface Pictures {
  source: string
  sourceHover: string
  sourceSelected: string
  sourceHoverSelected: string
}

/** What a service has to know of a marker. */
export interface MarkerLook {
  place: Place
  picture: string
  tooltip: string | null
  /** Whether it drops onto the map, where the service can do that. */
  isDropped: boolean
}

export type MarkerListeners = { [Event in 'mouseover' | 'mouseout' | 'click']?: () => void }

/** The map of an outside service in an element of the page. */
export interface MapView<Marker = unknown> {
  /** For markers without pictures of their own. */
  readonly pictures: Pictures
  addMarker(look: MarkerLook, listeners: MarkerListeners): Marker
  setPicture(marker: Marker, picture: string): void
  /** Takes markers off, and leaves the others. */
  removeMarkers(markers: readonly Marker[], others: readonly Marker[]): void
  /** Goes where all of the bounds can be seen. */
  fit(bounds: Bounds): void
  /** Nothing for an address that the service does not know. Rejects when it cannot be asked. */
  findPlace(address: string): Promise<Place | undefined>
  /** The first markers are on the map. */
  display(): void
  /** The element has another size. */
  resize?(): void
}
