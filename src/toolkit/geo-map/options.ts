import { KroJSONUtils, KroMath, KroObj } from '#toolkit'

export interface GeographicMapOptions {
  mapOptions: MapOptions
}

/** The initial state of a map. Numbers may be given as texts. */
export interface MapOptions {
  /** Google Maps has "ROADMAP", "SATELLITE", "HYBRID" and "TERRAIN". */
  mapType: string
  /** What a level shows depends on the service. */
  zoomLevel: number | string
  /** The longitude and the latitude of the centre. */
  centerX: number | string
  centerY: number | string
  /** With "none", the map stays at this centre. Otherwise it moves to its first markers. */
  initialZooming?: string
  /** "auto" drops the first markers onto Google Maps. */
  animationOnDisplay?: string
}

/** The options that a caller passes, all of which are optional. */
export interface GeographicMapUserOptions {
  mapOptions?: Partial<MapOptions>
}

const VERSION_1: GeographicMapOptions = {
  mapOptions: { mapType: 'ROADMAP', zoomLevel: '14', centerX: '-98.57', centerY: '39.82' },
}

export const KroGeographicMapDefaults = {
  VERSION_1,

  /**
   * Returns a new record with the caller's options merged over the defaults. Invalid numbers are replaced by the
   * defaults, since no service can handle them.
   */
  calcOptions(userOptions?: GeographicMapUserOptions | null): GeographicMapOptions {
    const options = KroJSONUtils.merge(userOptions, VERSION_1) as GeographicMapOptions
    for (const name of ['centerX', 'centerY', 'zoomLevel'] as const) {
      const isNumber = KroMath.numberIn(options.mapOptions[name]) !== undefined
      if (!isNumber) options.mapOptions[name] = VERSION_1.mapOptions[name]
    }
    return options
  },
}
KroObj.createSubclass(KroGeographicMapDefaults, KroObj, 'KroGeographicMapDefaults')
