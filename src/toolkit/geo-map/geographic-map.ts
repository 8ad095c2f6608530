import { type ComponentCallback, type KroBaseComponentEvent, KroEventDispatcher, KroObj } from '#toolkit'
import { GoogleMapView } from './google-maps.ts'
import { ServerMapView } from './map-server.ts'
import type { MapView } from './map-view.ts'
import { type MapMarker, Markers } from './markers.ts'
import {
  type GeographicMapOptions,
  type GeographicMapUserOptions,
  KroGeographicMapDefaults,
} from './options.ts'
import type { GeographicMapData } from './points.ts'

/**
 * Shows places as markers on a street map, which an external service draws in an element of the page. The script of the
 * service must be loaded before the map is rendered.
 */
export class KroGeographicMap extends KroObj {
  static readonly MAP_PROVIDER_QUORIX = 'quorixmaps'
  static readonly MAP_PROVIDER_GOOGLE = 'googlemaps'
  static readonly BASE_MAP = 'EPLACER_MERCATOR.WORLD_MAP'

  declare Options: GeographicMapOptions
  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  declare mapProvider: string
  /** The address of the map server, and the map that it shows; Google Maps needs neither. */
  declare kartexUrl: string
  declare baseMap: string
  /** The markers that the user has selected, by the `idx` of the data layer. */
  declare selection: MapMarker[][]
  declare _view: MapView | undefined
  declare _markers: Markers | undefined
  declare _width: number
  declare _height: number

  static newInstance(
    callback?: ComponentCallback | null,
    callbackObj?: unknown,
    options?: GeographicMapUserOptions | null,
  ): KroGeographicMap {
    const map = new KroGeographicMap(callback, callbackObj)
    map.setOptions(options)
    return map
  }

  constructor(callback?: ComponentCallback | null, callbackObj?: unknown) {
    super()
    if (new.target === KroGeographicMap) this.Init(callback, callbackObj)
  }

  Init(callback?: ComponentCallback | null, callbackObj?: unknown): void {
    this._callback = callback ?? undefined
    this._callbackObj = callbackObj
    this.mapProvider = KroGeographicMap.MAP_PROVIDER_GOOGLE
    this.kartexUrl = ''
    this.baseMap = KroGeographicMap.BASE_MAP
    this.selection = []
  }

  /** Only takes effect before the map is first rendered. */
  setOptions(options?: GeographicMapUserOptions | null): void {
    this.Options = KroGeographicMapDefaults.calcOptions(options)
  }

  getMapProvider(): string {
    return this.mapProvider
  }

  /** Ignores an unknown provider. */
  setMapProvider(provider: string): void {
    const { MAP_PROVIDER_GOOGLE, MAP_PROVIDER_QUORIX } = KroGeographicMap
    if (provider === MAP_PROVIDER_GOOGLE || provider === MAP_PROVIDER_QUORIX) this.mapProvider = provider
  }

  getKartexUrl(): string {
    return this.kartexUrl
  }

  setKartexUrl(address: string): void {
    this.kartexUrl = address
  }

  getBaseMap(): string {
    return this.baseMap
  }

  setBaseMap(name: string): void {
    this.baseMap = name
  }

  /** Draws the map, or updates an existing one. The view and the selection of the user are kept. */
  render(mapCanvas: HTMLElement, data: GeographicMapData, width: number, height: number): void {
    const isTurned = width !== this._width
    const isResized = isTurned || height !== this._height
    this._width = width
    this._height = height
    if (this._view) {
      if (isResized) this._view.resize?.()
      this._markers!.update(data)
      // A keyboard on the screen only changes the height. The map should not move while the user types.
      if (isTurned) this._markers!.fitAll()
      return
    }
    this._view = this._createView(mapCanvas)
    this._markers = new Markers(this, this._view, mapCanvas)
    this._markers.update(data)
    this._view.display()
  }

  _createView(mapCanvas: HTMLElement): MapView {
    const { mapOptions } = this.Options
    return this.mapProvider === KroGeographicMap.MAP_PROVIDER_QUORIX
      ? new ServerMapView(mapCanvas, mapOptions, this.kartexUrl, this.baseMap)
      : new GoogleMapView(mapCanvas, mapOptions)
  }

  /** Removes the markers with their listeners. The element belongs to the caller. */
  destroy(): void {
    this._markers?.destroy()
  }

  __dispatchEvent(event: KroBaseComponentEvent): void {
    KroEventDispatcher.dispatchEvent(this._callback, this._callbackObj, this, event)
  }
}
KroObj.createSubclass(KroGeographicMap, KroObj, 'KroGeographicMap')
