import { loadJavaScript } from '#el'
import type { MapSettings } from './map-settings.ts'

/** A map that needs its service before it can be drawn. */
export interface WaitingMap {
  begin(): void
  /** Called when the service could not be loaded. */
  fail(): void
}

/** How long a service may take before its maps say that it is unavailable, in milliseconds. */
const PATIENCE = 10_000

/** An external service. Its script is requested only once, or again if it could not be loaded. */
abstract class MapService {
  abstract readonly provider: string
  readonly #waiting = new Set<WaitingMap>()
  /** Whether the browser is still loading the script. A second one would run the service twice. */
  #isLoading = false
  #script: HTMLScriptElement | undefined
  /** Runs until the waiting maps are told whether the service is available. */
  #timer: number | undefined

  abstract isThere(): boolean
  /** Returns undefined if the application does not say where the service is. */
  protected abstract findAddress(settings: MapSettings): string | undefined
  /** Called when the script has run. */
  protected abstract onLoad(): void

  /** Starts a map when the service is available. Maps that have been told of a failure are started then, too. */
  connect(map: WaitingMap, settings: MapSettings): void {
    this.#waiting.add(map)
    const address = this.findAddress(settings)
    if (this.isThere() || address === undefined) this.tellMaps()
    else if (this.#timer === undefined) {
      this.#timer = window.setTimeout(() => this.tellMaps(), PATIENCE)
      if (!this.#isLoading) this.#load(address)
    }
  }

  #load(address: string): void {
    this.#isLoading = true
    const onLoad = () => {
      this.#isLoading = false
      this.onLoad()
    }
    const onError = () => {
      this.#isLoading = false
      this.tellMaps()
    }
    // While the phone is offline, each change of the data tries again.
    this.#script?.remove()
    this.#script = loadJavaScript(address, onLoad, onError, true)
  }

  leave(map: WaitingMap): void {
    this.#waiting.delete(map)
  }

  tellMaps(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    const waiting = [...this.#waiting]
    if (this.isThere()) {
      this.#waiting.clear()
      for (const map of waiting) {
        try {
          map.begin()
        } catch (error) {
          // The service may refuse what one map asks for. Continue with the others.
          console.error(error)
        }
      }
    } else {
      console.error('Failed to load Map API!')
      for (const map of waiting) map.fail()
    }
  }
}

declare const google: { maps?: { LatLng?: unknown } } | undefined

class GoogleMaps extends MapService {
  readonly provider = 'googlemaps'

  isThere(): boolean {
    return typeof google !== 'undefined' && google.maps?.LatLng !== undefined
  }

  protected findAddress({ geoMapKey, geoMapClientId }: MapSettings): string {
    const address = 'https://maps.googleapis.com/maps/api/js?sensor=false&callback=renderMap'
    if (geoMapKey) return `${address}&key=${encodeURIComponent(geoMapKey)}`
    return address + (geoMapClientId ? `&client=${encodeURIComponent(geoMapClientId)}` : '')
  }

  /**
   * The script loads others, and calls `renderMap` when it is ready. If a proxy has returned something else, it never
   * does.
   */
  protected onLoad(): void {
    if (typeof google === 'undefined') this.tellMaps()
  }
}

declare const KXSpxGeometry: unknown

class MapServer extends MapService {
  readonly provider = 'quorixmaps'

  isThere(): boolean {
    return typeof KXSpxGeometry !== 'undefined'
  }

  protected findAddress({ kartexUrl }: MapSettings): string | undefined {
    return kartexUrl === undefined ? undefined : `${kartexUrl}/vtcl/jslib/quorixmaps.js`
  }

  protected onLoad(): void {
    this.tellMaps()
  }
}

const googleMaps = new GoogleMaps()
const mapServer = new MapServer()

export function findMapService({ mapProvider }: MapSettings): MapService {
  return mapProvider?.toLowerCase() === mapServer.provider ? mapServer : googleMaps
}

/** Called by Google's script when it is ready. */
export const renderMap = (): void => googleMaps.tellMaps()
