import { noteCalls, noteUse } from './calls.ts'
import { createMarkerImage } from './marker-image.ts'
import { type Place, StreetMap } from './street-map.ts'
import { findTown } from './towns.ts'

// A stand-in for the script of Google Maps, with only the parts that maps use.

class LatLng {
  readonly place: Place

  constructor(latitude: number, longitude: number) {
    this.place = { x: longitude, y: latitude }
  }

  lat(): number {
    return this.place.y
  }

  lng(): number {
    return this.place.x
  }
}

class LatLngBounds {
  readonly southWest: LatLng
  readonly northEast: LatLng

  constructor(southWest: LatLng, northEast: LatLng) {
    this.southWest = southWest
    this.northEast = northEast
  }
}

class GoogleMap {
  readonly map: StreetMap

  constructor(element: HTMLElement, { center, zoom }: { center: LatLng; zoom: number }) {
    this.map = new StreetMap(element)
    this.map.center = center.place
    this.map.zoom = zoom
  }

  getCenter(): LatLng {
    const { x, y } = this.map.center
    return new LatLng(y, x)
  }

  setCenter(center: LatLng): void {
    this.map.center = center.place
  }

  setZoom(level: number): void {
    this.map.zoom = level
  }

  fitBounds({ southWest, northEast }: LatLngBounds): void {
    this.map.fit(southWest.place, northEast.place)
  }
}

interface Icon {
  url: string
  scaledSize: Size
}

class Size {
  readonly width: number
  readonly height: number

  constructor(width: number, height: number) {
    this.width = width
    this.height = height
  }
}

class Marker {
  readonly image: HTMLImageElement
  readonly position: LatLng
  #map: GoogleMap | null = null
  #animation: string | undefined

  constructor({ position, icon, title }: { position: LatLng; icon: Icon; title: string }) {
    this.position = position
    this.image = createMarkerImage(icon.url, title)
    this.image.width = icon.scaledSize.width
    this.image.height = icon.scaledSize.height
  }

  setAnimation(animation: string): void {
    this.#animation = animation
  }

  setIcon({ url }: Icon): void {
    this.image.src = url
  }

  setMap(map: GoogleMap | null): void {
    this.#map?.map.remove(this.image)
    this.#map = map
    map?.map.add(this.image, this.position.place)
    if (map && this.#animation) this.image.animate([{ translate: '0 -400px' }, {}], 400)
  }
}

const GeocoderStatus = { OK: 'OK', ZERO_RESULTS: 'ZERO_RESULTS', INVALID_REQUEST: 'INVALID_REQUEST' }

class Geocoder {
  geocode({ address }: { address: string }, answer: (results: object[], status: string) => void): void {
    const town = findTown(address)
    const results = town ? [{ geometry: { location: new LatLng(town.y, town.x) } }] : []
    setTimeout(answer, 0, results, town ? GeocoderStatus.OK : GeocoderStatus.ZERO_RESULTS)
  }
}

const event = {
  addListener(marker: Marker, type: string, listener: () => void): void {
    marker.image.addEventListener(type, listener)
  },

  /** The map is idle immediately. */
  addListenerOnce(_map: GoogleMap, _type: 'idle', listener: () => void): void {
    setTimeout(listener)
  },

  /** Does nothing, because the map adapts to the size of its element by itself. */
  trigger(_map: GoogleMap, _type: 'resize'): void {},
}

const maps = {
  LatLng: noteUse('LatLng', LatLng),
  LatLngBounds: noteUse('LatLngBounds', LatLngBounds),
  Map: noteUse('Map', GoogleMap),
  MapTypeId: { ROADMAP: 'roadmap', SATELLITE: 'satellite', HYBRID: 'hybrid', TERRAIN: 'terrain' },
  Size: noteUse('Size', Size),
  Marker: noteUse('Marker', Marker),
  Animation: { DROP: 'drop' },
  Geocoder: noteUse('Geocoder', Geocoder),
  GeocoderStatus,
  event: noteCalls('event', event),
}
Object.assign(globalThis, { google: { maps } })

// The address of the script names the function to call when it is ready.
const script = document.currentScript as HTMLScriptElement | null
const callback = script && new URL(script.src).searchParams.get('callback')
if (callback) setTimeout(() => (globalThis as unknown as Record<string, () => void>)[callback]!())
