import { noteCalls, noteUse } from './calls.ts'
import { createMarkerImage } from './marker-image.ts'
import { type Place, StreetMap } from './street-map.ts'

// A stand-in for the client library of a map server, with only the parts that maps use.

interface Rectangle {
  southWest: Place
  northEast: Place
}

const KXSpxGeometry = {
  createPoint: (x: number, y: number, _reference: number): Place => ({ x, y }),

  createRectangle: (west: number, south: number, east: number, north: number, _reference: number) => ({
    southWest: { x: west, y: south },
    northEast: { x: east, y: north },
  }),
}

class KXBaseMap {}

const KXEvent = { MOUSE_OVER: 'mouseover', MOUSE_OUT: 'mouseout', MOUSE_CLICK: 'click' }

class Marker {
  readonly id: string
  readonly place: Place
  readonly image: HTMLImageElement

  constructor(id: string, place: Place, picture: string) {
    this.id = id
    this.place = place
    this.image = createMarkerImage(picture)
  }

  getId(): string {
    return this.id
  }

  setInfoTip(tip: string): void {
    this.image.title = tip
    this.image.alt = tip
  }

  attachEventListener(type: string, listener: () => void): void {
    this.image.addEventListener(type, listener)
  }

  updateImageURL(picture: string): void {
    this.image.src = picture
  }
}
noteCalls('marker', Marker.prototype)

const KXFOI = {
  createMarkerFOI: (id: string, place: Place, picture: string) => new Marker(id, place, picture),
}

class KXMapView {
  readonly map: StreetMap

  constructor(element: HTMLElement, _server: string) {
    this.map = new StreetMap(element)
    this.map.element.style.visibility = 'hidden'
  }

  /** Does nothing, because there is only one map, whatever the layer is called. */
  addMapTileLayer(_layer: KXBaseMap): void {}

  setCenter(place: Place): void {
    this.map.center = place
  }

  setZoomLevel(level: number | string): void {
    this.map.zoom = Number(level)
  }

  zoomToRectangle({ southWest, northEast }: Rectangle): void {
    this.map.fit(southWest, northEast)
  }

  setDoubleClickAction(_action: 'recenter'): void {
    this.map.element.addEventListener('dblclick', event => {
      this.map.center = this.map.placeAt(event)
    })
  }

  /** Does nothing, because the browser handles a long press. */
  setTouchBehavior(_behavior: { touchHold: string }): void {}

  addFOI({ image, place }: Marker): void {
    this.map.add(image, place)
  }

  removeAllFOIs(): void {
    for (const image of this.map.element.querySelectorAll('img')) this.map.remove(image)
  }

  display(): void {
    this.map.element.style.visibility = ''
  }
}

Object.assign(globalThis, {
  KXSpxGeometry: noteCalls('KXSpxGeometry', KXSpxGeometry),
  KXBaseMap: noteUse('KXBaseMap', KXBaseMap),
  KXEvent,
  KXFOI: noteCalls('KXFOI', KXFOI),
  KXMapView: noteUse('KXMapView', KXMapView),
})
