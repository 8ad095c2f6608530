import type { Bounds, MapView, MarkerListeners, MarkerLook, Pictures, Place } from './map-view.ts'
import type { MapOptions } from './options.ts'

// The parts of the map server's client library that are used here.
declare const KXMapView: new (element: HTMLElement, server: string) => ServiceMap
declare const KXBaseMap: new (name: string) => object
declare const KXSpxGeometry: {
  createPoint(longitude: number, latitude: number, reference: number): object
  createRectangle(west: number, south: number, east: number, north: number, reference: number): object
}
declare const KXFOI: { createMarkerFOI(id: string, point: object, picture: string): ServiceMarker }
declare const KXEvent: { MOUSE_OVER: unknown; MOUSE_OUT: unknown; MOUSE_CLICK: unknown }

interface ServiceMap {
  addMapTileLayer(layer: object): void
  setCenter(point: object): void
  setZoomLevel(level: number | string): void
  setDoubleClickAction(action: string): void
  setTouchBehavior(behavior: { touchHold: string }): void
  addFOI(marker: ServiceMarker): void
  removeAllFOIs(): void
  zoomToRectangle(rectangle: object): void
  display(): void
}

interface ServiceMarker {
  setInfoTip(tip: string): void
  attachEventListener(type: unknown, listener: () => void): void
  updateImageURL(picture: string): void
}

/** Loaded by a separate script. */
declare const QuorixEPlacer: new () => {
  geocode(address: string, answer: (matches: Place[]) => void): void
}

/** The reference system in which points are longitudes and latitudes. */
const DEGREES = 8307
const GEOCODER = '/eplacer/jslib/quorixeplacer.js'

/** Requires the map server's client library. */
export class ServerMapView implements MapView<ServiceMarker> {
  readonly pictures: Pictures = {
    source: 'css/images/geomap/ball_ena.png',
    sourceHover: 'css/images/geomap/ball_ovr.png',
    sourceSelected: 'css/images/geomap/ball_sel.png',
    sourceHoverSelected: 'css/images/geomap/ball_sel.png',
  }
  readonly #server: string
  readonly #map: ServiceMap
  #nextId = 10_000

  constructor(
    element: HTMLElement,
    { centerX, centerY, zoomLevel }: MapOptions,
    server: string,
    baseMap: string,
  ) {
    this.#server = server
    this.#map = new KXMapView(element, server)
    this.#map.addMapTileLayer(new KXBaseMap(baseMap))
    this.#map.setCenter(toPoint({ x: Number(centerX), y: Number(centerY) }))
    this.#map.setZoomLevel(zoomLevel)
    this.#map.removeAllFOIs()
    this.#map.setDoubleClickAction('recenter')
    this.#map.setTouchBehavior({ touchHold: 'mouse_over' })
  }

  addMarker({ place, picture, tooltip }: MarkerLook, listeners: MarkerListeners): ServiceMarker {
    const marker = KXFOI.createMarkerFOI(String(this.#nextId++), toPoint(place), picture)
    if (tooltip) marker.setInfoTip(tooltip)
    const { mouseover, mouseout, click } = listeners
    if (mouseover) marker.attachEventListener(KXEvent.MOUSE_OVER, mouseover)
    if (mouseout) marker.attachEventListener(KXEvent.MOUSE_OUT, mouseout)
    if (click) marker.attachEventListener(KXEvent.MOUSE_CLICK, click)
    this.#map.addFOI(marker)
    return marker
  }

  setPicture(marker: ServiceMarker, picture: string): void {
    marker.updateImageURL(picture)
  }

  /** The library can only remove all markers at once, so the others are added again. */
  removeMarkers(_markers: readonly ServiceMarker[], others: readonly ServiceMarker[]): void {
    this.#map.removeAllFOIs()
    for (const marker of others) this.#map.addFOI(marker)
  }

  fit({ minX, maxX, minY, maxY }: Bounds): void {
    this.#map.zoomToRectangle(KXSpxGeometry.createRectangle(minX, minY, maxX, maxY, DEGREES))
  }

  async findPlace(address: string): Promise<Place | undefined> {
    await loadGeocoder(this.#server + GEOCODER)
    const [match] = await new Promise<Place[]>(resolve => new QuorixEPlacer().geocode(address, resolve))
    if (!match) console.warn('No matching address found!')
    return match && { x: Number(match.x), y: Number(match.y) }
  }

  display(): void {
    this.#map.display()
  }
}

function toPoint({ x, y }: Place): object {
  return KXSpxGeometry.createPoint(x, y, DEGREES)
}

let geocoder: Promise<void> | undefined

/** Loads the script once for all addresses. If it fails, the next address tries again. */
function loadGeocoder(address: string): Promise<void> {
  geocoder ??= new Promise((resolve, reject) => {
    const script = document.createElement('script')
    script.src = address
    script.onload = script.onerror = () => {
      if (typeof QuorixEPlacer !== 'undefined') return resolve()
      console.error('Failed to load GeoCoder API!')
      script.remove()
      geocoder = undefined
      reject(new Error(address))
    }
    document.head.append(script)
  })
  return geocoder
}
