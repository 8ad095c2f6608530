import type { Bounds, MapView, MarkerListeners, MarkerLook, Pictures, Place } from './map-view.ts'
import type { MapOptions } from './options.ts'

/** The parts of the service's interface that are used here. */
declare const google: { maps: GoogleMaps }

interface GoogleMaps {
  LatLng: new (latitude: number, longitude: number) => LatLng
  LatLngBounds: new (southWest: LatLng, northEast: LatLng) => object
  Map: new (element: HTMLElement, options: { center: LatLng; zoom: number; mapTypeId?: string }) => ServiceMap
  MapTypeId: Record<string, string>
  Size: new (width: number, height: number) => object
  Marker: new (options: { position: LatLng; icon: Icon; title: string }) => ServiceMarker
  Animation: { DROP: unknown }
  Geocoder: new () => {
    geocode(
      request: { address: string },
      answer: (results: { geometry: { location: LatLng } }[], status: unknown) => void,
    ): void
  }
  GeocoderStatus: { OK: unknown; ZERO_RESULTS: unknown; INVALID_REQUEST: unknown }
  event: {
    addListener(target: object, type: string, listener: () => void): void
    addListenerOnce(target: object, type: string, listener: () => void): void
    trigger(target: object, type: string): void
  }
}

interface LatLng {
  lat(): number
  lng(): number
}

interface ServiceMap {
  getCenter(): LatLng
  setCenter(center: LatLng): void
  fitBounds(bounds: object): void
}

interface Icon {
  url: string
  scaledSize: object
}

interface ServiceMarker {
  setAnimation(animation: unknown): void
  setMap(map: ServiceMap | null): void
  setIcon(icon: Icon): void
}

const MAP_TYPES = ['ROADMAP', 'SATELLITE', 'HYBRID', 'TERRAIN']
const PICTURE_SIZE = 32
/** The first and the longest pause after the service has received too many requests, in milliseconds. */
const PAUSE = 1000
const LONGEST_PAUSE = 30_000
/** How long a response may take before the address is looked up again, in milliseconds. */
const PATIENCE = 10_000

/** Shared by all maps. Otherwise, users who return to a page would wait for its addresses again. */
const knownPlaces = new Map<string, Place>()

/** Requires the script of the service. */
export class GoogleMapView implements MapView<ServiceMarker> {
  readonly pictures: Pictures = {
    source: 'css/images/geomap/red-circle.png',
    sourceHover: 'css/images/geomap/ylw-circle.png',
    sourceSelected: 'css/images/geomap/blu-circle.png',
    sourceHoverSelected: 'css/images/geomap/blu-circle.png',
  }
  readonly #map: ServiceMap
  /** Settles when the last postponed request has had its turn. */
  #turns: Promise<unknown> = Promise.resolve()
  /** Grows as long as the service refuses every request, as it does once the quota of the day is used up. */
  #pause = PAUSE

  constructor(element: HTMLElement, { centerX, centerY, zoomLevel, mapType }: MapOptions) {
    this.#map = new google.maps.Map(element, {
      center: toLatLng({ x: Number(centerX), y: Number(centerY) }),
      zoom: Math.trunc(Number(zoomLevel)),
      mapTypeId: MAP_TYPES.includes(mapType) ? google.maps.MapTypeId[mapType] : undefined,
    })
  }

  addMarker({ place, picture, tooltip, isDropped }: MarkerLook, listeners: MarkerListeners): ServiceMarker {
    const { Animation, event, Marker } = google.maps
    const marker = new Marker({
      position: toLatLng(place),
      icon: toIcon(picture),
      title: tooltip ?? '',
    })
    if (isDropped) marker.setAnimation(Animation.DROP)
    marker.setMap(this.#map)
    for (const [type, listener] of Object.entries(listeners)) event.addListener(marker, type, listener)
    return marker
  }

  setPicture(marker: ServiceMarker, picture: string): void {
    marker.setIcon(toIcon(picture))
  }

  removeMarkers(markers: readonly ServiceMarker[]): void {
    for (const marker of markers) marker.setMap(null)
  }

  /** A single place has no extent to fit, so the zoom does not change. */
  fit({ minX, maxX, minY, maxY }: Bounds): void {
    const southWest = toLatLng({ x: minX, y: minY })
    if (minX === maxX && minY === maxY) this.#map.setCenter(southWest)
    else {
      const northEast = toLatLng({ x: maxX, y: maxY })
      this.#map.fitBounds(new google.maps.LatLngBounds(southWest, northEast))
    }
  }

  /**
   * The service answers about ten requests at once. The others are postponed and repeated one by one. An address that is
   * refused again goes to the end of the queue, so that it does not hold up the others.
   */
  async findPlace(address: string, isNeeded: () => boolean): Promise<Place | undefined> {
    let answer = knownPlaces.get(address) ?? (await this.#geocode(address))
    while (answer === 'later') {
      const turn = this.#turns.then(async () => {
        if (!isNeeded()) throw new Error(`${address} is no longer on the map`)
        await new Promise(resolve => setTimeout(resolve, this.#pause))
        const next = await this.#geocode(address)
        this.#pause = next === 'later' ? Math.min(2 * this.#pause, LONGEST_PAUSE) : PAUSE
        return next
      })
      this.#turns = turn.catch(() => {})
      answer = await turn
    }
    if (answer) knownPlaces.set(address, answer)
    return answer
  }

  #geocode(address: string): Promise<Place | 'later' | undefined> {
    const { Geocoder, GeocoderStatus } = google.maps
    const { OK, ZERO_RESULTS, INVALID_REQUEST } = GeocoderStatus
    return new Promise(resolve => {
      setTimeout(resolve, PATIENCE, 'later')
      new Geocoder().geocode({ address }, (results, status) => {
        if (status === OK) {
          const { location } = results[0]!.geometry
          resolve({ x: location.lng(), y: location.lat() })
        } else if (status === ZERO_RESULTS || status === INVALID_REQUEST) resolve(undefined)
        // The service has received too many requests, or cannot be reached.
        else resolve('later')
      })
    })
  }

  /** The element may have been hidden or resized while the service was drawing. */
  display(): void {
    google.maps.event.addListenerOnce(this.#map, 'idle', () => this.resize())
  }

  resize(): void {
    const center = this.#map.getCenter()
    google.maps.event.trigger(this.#map, 'resize')
    this.#map.setCenter(center)
  }
}

function toLatLng({ x, y }: Place): LatLng {
  return new google.maps.LatLng(y, x)
}

function toIcon(url: string): Icon {
  return { url, scaledSize: new google.maps.Size(PICTURE_SIZE, PICTURE_SIZE) }
}
